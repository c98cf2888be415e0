import { getCalendarStore, patchCalendarStore } from '../core/agenda/calendar-store.ts'
import { type GatedStep, isEditorView, type View } from '../core/profile/context.ts'
import { editorLeaveHook } from '../core/profile/editor-handover.ts'
import type { EditorOpening } from '../core/profile/editor-opening.ts'
import { leaveEditorSettings } from '../core/profile/editor-return.ts'
import { screenBack } from '../core/profile/screen-back.ts'
import { clubServices } from '../core/teams/club-services.ts'
import { isSettingsPage } from '../shell/views/views.ts'
import { getApp, setApp, showView } from './app-state.ts'

/** Goes to a view. If the club has unsaved changes, the coach is asked first what to do with them. */
export function go(view: View, opening?: EditorOpening): void {
  const show = () => showView(view, opening)
  if (!clubServices.clubLeaveGuard(show)) show()
}

/** Whether "back" has nothing more to do. */
export function isHome(): boolean {
  return getApp().view === 'dash' && !getCalendarStore().cpick
}

/** What "back" does with no dialog or menu open: it ends what is under way, then goes towards the first view. */
export function stepBack(): void {
  const { view } = getApp()
  if (screenBack[view]?.()) return
  if (isEditorView(view) && editorLeaveHook.leave) editorLeaveHook.leave()
  else if (getCalendarStore().cpick) {
    patchCalendarStore({ cpick: undefined, keepCd: true })
    go('cal')
  } else if (view === 'setaj') leaveEditorSettings({ go, opening: getApp().opening })
  else go(isSettingsPage(view) ? 'settings' : 'dash')
}

/** Runs an action that only the administrator may take: anybody else is asked for the administrator's PIN first. */
export function gate(next: GatedStep, pid2: string | undefined, action: () => void): void {
  const { profs, prof, phase, wel } = getApp()
  const admin = profs.find(profile => profile.admin)
  if (!admin) return
  if (wel.manage || (phase === 'app' && prof?.id === admin.id)) action()
  else setApp({ dlg: { k: 'ppin', purpose: 'adm', pid: admin.id, next, ...(pid2 && { pid2 }) } })
}
