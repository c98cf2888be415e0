import { closeTree } from '../core/cloud/signed-in.ts'
import { maySee } from '../core/profile/roles.ts'
import { popWarning } from '../shell/dialogs/toast.ts'
import { type AppState, appStore, dataPath, getApp, setApp } from './app-state.ts'
import { enterProfile, switchProfile } from './profile-entry.ts'
import { adminOf } from './profile-list.ts'
import { checkAccountExists } from './sign-out.ts'

/**
 * Reacts when another device changes the list of profiles. If the open profile was deleted, the app leaves it. If the
 * profile may no longer see the data shown, the app shows the profile's own. Nothing more is saved to the former data, and
 * the coach is asked before unsaved work is lost.
 */
export function followProfiles(): void {
  appStore.subscribe((state, before) => {
    const isChoosing = state.phase === 'welcome' && before.phase === 'welcome'
    if (isChoosing && adminOf(before.profs) && !adminOf(state.profs)) void seekAdministrator()
    // This isn't done at every new list: a coach who chose to stay would be asked again each time. `setTimeout`, because an
    // editor that was just left is still mounted.
    const hasMoved = state.view !== before.view || state.entries !== before.entries
    if (hasMoved || isAstray(state) !== isAstray(before)) setTimeout(leaveIfAstray)
  })
}

/** Whether the open profile may no longer see the data that are shown. */
function isAstray({ prof, datap, profs }: AppState): boolean {
  return !!prof && !!datap && !maySee(prof, datap.id, profs)
}

/** How long work that is just being saved may take to reach the device's queue. */
const SAVING_MS = 1000

function leaveIfAstray(mayWait = true): void {
  const { wel, dlg } = getApp()
  // Another profile is being entered, or the administrator is deleting their own profile, or the account.
  if (wel.busy || dlg?.k === 'adel' || dlg?.k === 'acdel') return
  const isOut = isAstray(getApp())
  closeTree(isOut ? dataPath() : '')
  if (isOut && !holdsWork()) moveOn()
  else if (isOut && mayWait) setTimeout(leaveIfAstray, SAVING_MS, false)
  else if (isOut !== getApp().isOut) setApp({ isOut })
}

/** Whether the page or a frame in it has unsaved work, over which the browser would ask before closing it. */
function holdsWork(): boolean {
  const frames = [...document.querySelectorAll('iframe')].flatMap(
    frame => frame.contentDocument?.defaultView ?? [],
  )
  return [window, ...frames].some(
    page => !page.dispatchEvent(new Event('beforeunload', { cancelable: true })),
  )
}

/** Goes back to the profile's own data, or out of a profile that was deleted. */
export function moveOn(): void {
  const { prof, profs } = getApp()
  const listed = profs.find(({ id }) => id === prof?.id)
  if (listed) return void enterProfile(listed)
  switchProfile()
  popWarning('Este perfil se ha eliminado en otro dispositivo')
  if (!adminOf(getApp().profs)) void seekAdministrator()
}

/** Asks for a new first profile, unless the whole account was deleted. */
async function seekAdministrator(): Promise<void> {
  // If the server can't be asked now, it is asked again before the profile is saved.
  const exists = await checkAccountExists().catch(() => true)
  const { phase, profs } = getApp()
  if (exists && phase === 'welcome' && !adminOf(profs))
    setApp({ dlg: { k: 'pform', mode: 'new', first: true } })
}
