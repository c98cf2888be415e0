import { closeTree } from '../core/cloud/signed-in.ts'
import { maySee } from '../core/profile/roles.ts'
import { popWarning } from '../shell/dialogs/toast.ts'
import { type AppState, appStore, dataPath, getApp, setApp } from './app-state.ts'
import { enterProfile, switchProfile } from './profile-entry.ts'
import { adminOf } from './profile-list.ts'
import { accountStands } from './sign-out.ts'

/**
 * A list of profiles from another device takes effect when it arrives: whoever is no longer in it leaves, and whoever
 * may no longer see the data that are shown goes back to their own. Nothing is saved there from then on, and unsaved
 * work isn't given up without a question.
 */
export function followProfiles(): void {
  appStore.subscribe((state, before) => {
    const isChoosing = state.phase === 'welcome' && before.phase === 'welcome'
    if (isChoosing && adminOf(before.profs) && !adminOf(state.profs)) void seekAdministrator()
    // An editor that has been left is gone a moment later. Whoever stays isn't asked again by every list.
    const hasMoved = state.view !== before.view || state.entries !== before.entries
    if (hasMoved || isAstray(state) !== isAstray(before)) setTimeout(follow)
  })
}

/** Whether the data that are shown are no longer for whoever is in. */
function isAstray({ prof, datap, profs }: AppState): boolean {
  return !!prof && !!datap && !maySee(prof, datap.id, profs)
}

/** For work that is only on its way to the device's queue. */
const SAVING_MS = 1000

function follow(mayWait = true): void {
  const { wel, dlg } = getApp()
  // Somebody else is coming, or has just deleted their own profile, or the account, and is on the way out.
  if (wel.busy || dlg?.k === 'adel' || dlg?.k === 'acdel') return
  const isOut = isAstray(getApp())
  closeTree(isOut ? dataPath() : '')
  if (isOut && !holdsWork()) moveOn()
  else if (isOut && mayWait) setTimeout(follow, SAVING_MS, false)
  else if (isOut !== getApp().isOut) setApp({ isOut })
}

/** Whatever would have the browser ask before it closes the page, or the board in its frame. */
function holdsWork(): boolean {
  const frames = [...document.querySelectorAll('iframe')].flatMap(
    frame => frame.contentDocument?.defaultView ?? [],
  )
  return [window, ...frames].some(
    page => !page.dispatchEvent(new Event('beforeunload', { cancelable: true })),
  )
}

/** To one's own data, or out of a profile that is no more. */
export function moveOn(): void {
  const { prof, profs } = getApp()
  const listed = profs.find(({ id }) => id === prof?.id)
  if (listed) return void enterProfile(listed)
  switchProfile()
  popWarning('Este perfil se ha eliminado en otro dispositivo')
  if (!adminOf(getApp().profs)) void seekAdministrator()
}

/** Whoever is there makes the next one, unless the account went with the last. */
async function seekAdministrator(): Promise<void> {
  // Who can't be asked now is asked again before the profile is saved.
  const stands = await accountStands().catch(() => true)
  const { phase, profs } = getApp()
  if (stands && phase === 'welcome' && !adminOf(profs))
    setApp({ dlg: { k: 'pform', mode: 'new', first: true } })
}
