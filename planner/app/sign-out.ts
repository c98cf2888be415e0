import { removeLocal, removeLocalWhere } from '../../common/local-storage.ts'
import { treeOwners } from '../accounts/profiles/admin-change.ts'
import { authService } from '../accounts/sign-in/auth.ts'
import { sleep } from '../core/base/pace.ts'
import { closeCloud, cloudAuth, cloudStore, readServerDoc, sentMarksPath } from '../core/cloud/signed-in.ts'
import { resetUiOptions, saveUiOptions } from '../core/lists/ui-options.ts'
import {
  isMarkedHere,
  metaPath,
  profilesPath,
  readServerProfiles,
  treePath,
  wipeProfiles,
} from '../core/profile/account-docs.ts'
import { dropWorkOf } from '../core/profile/device-work.ts'
import { editorLeaveHook } from '../core/profile/editor-handover.ts'
import { resetListStores } from '../core/shown-tree.ts'
import { clubServices } from '../core/teams/club-services.ts'
import { popWarning } from '../shell/dialogs/toast.ts'
import { accountKey, getApp, nobody, setApp } from './app-state.ts'
import { leaveProfile } from './profile-entry.ts'
import { isPreference, keepUnsaved, profilesSaved } from './profile-list.ts'

/** The two ways out of an account. Afterwards nothing of it is left in memory or in the device's copy of the data. */

const LOSE_CHANGES = `Tienes cambios que aún no se han subido a la nube. Si cierras sesión ahora se perderán.

¿Cerrar sesión de todos modos?`

let leaving: Promise<void> | undefined
let closing: Promise<void> | undefined

/** Does nothing when somebody would rather not lose changes that are still to be uploaded. */
export function signOut(): Promise<void> {
  leaving ??= leaveAccount().finally(() => {
    leaving = undefined
  })
  return leaving
}

/** Settles once the last account's data are gone from the device: the next one's come only then. */
export async function hasLeft(): Promise<void> {
  await closing
}

async function leaveAccount(): Promise<void> {
  await Promise.all([saveUiOptions(), profilesSaved()])
  // Offline, there is nothing to wait for.
  const isUploaded = await cloudStore.flush(navigator.onLine === false ? 500 : 6000).then(
    () => true,
    () => false,
  )
  const { unsaved } = getApp()
  const preferences = unsaved.filter(isPreference)
  const isSafe = isUploaded && preferences.length === unsaved.length
  if (!isSafe && !confirm(LOSE_CHANGES)) return
  await keepUnsaved(preferences)
  const uid = accountKey()
  authService.signOut()
  await forgetAccount(uid)
}

/** How long a deletion may take from the last of its data to the account. */
const DELETION_SECONDS = 10

/** The account that is being left here. */
let leavingUid = ''

/** Without a password the account confirms itself with Google. When something fails the account stays. */
export async function deleteAccount(password?: string): Promise<void> {
  const uid = accountKey()
  leavingUid = uid
  await authService
    .deleteAccount(password, () => deleteAccountData(uid))
    .finally(() => {
      leavingUid = ''
    })
  await forgetAccount(uid)
}

/**
 * For whoever is to make an account's first profile: another device may have deleted the account, and what is saved
 * there from then on would be lost. It is left then. Fails when nobody can be asked.
 */
export async function accountStands(): Promise<boolean> {
  // Whoever is leaving already makes no profile.
  if (leavingUid) return false
  const uid = accountKey()
  leavingUid = uid
  try {
    for (let second = 0; second < DELETION_SECONDS; second++) {
      if (!(await authService.exists())) break
      // Its mark goes with the profiles, a moment before the account itself. Who deletes it must not be disturbed.
      const isGoing = isMarkedHere(uid) && (await readServerDoc(metaPath(uid)))?.exists === false
      if (!isGoing) return true
      await sleep(1000)
    }
  } finally {
    leavingUid = ''
  }
  if (uid !== accountKey()) return false
  void forgetAccount(uid)
  popWarning('La cuenta se ha eliminado en otro dispositivo')
  return false
}

async function deleteAccountData(uid: string): Promise<void> {
  await profilesSaved()
  // Another device may know more profiles than this one.
  const owners = treeOwners(await readServerProfiles(cloudStore, uid))
  await wipeProfiles(
    cloudStore,
    owners.map(owner => ({ tree: treePath(uid, owner), owner, options: { all: true } })),
  )
  await cloudStore.eraseDocs([profilesPath(uid), metaPath(uid)])
  await cloudStore.emptyCollections([sentMarksPath(uid)])
  await keepUnsaved([])
  await dropWorkOf(uid)
}

/**
 * Has the page begin anew when another tab signs out, or in as somebody else: with the account went the copy of its
 * data, and whatever is written here is lost.
 */
export function followOtherTabs(): void {
  let signedIn: string | undefined
  cloudAuth.onAuthStateChanged(user => {
    const before = signedIn
    signedIn = user?.uid
    if (!before || before === signedIn || before !== accountKey() || before === leavingUid) return
    // Unsaved changes of the club or an editor have nowhere to go any more: they must not hold the page.
    clubServices.resetClubStore()
    editorLeaveHook.release?.()
    void closeCloud()
    location.reload()
  })
}

/** Back to the login screen, as if the account had not been used here. */
export async function forgetAccount(uid: string): Promise<void> {
  leaveProfile()
  setApp({ ...nobody, phase: 'login' })
  resetUiOptions()
  resetListStores()
  clubServices.resetClubStore()
  closing = closeCloud(true)
  await closing
  clubServices.forgetClubData(uid)
  for (const key of ['velmar_wkm', 'velmar-norba-sort-v3', 'velmar-norba-mu', 'velmar-norba-mr'])
    removeLocal(key)
  removeLocalWhere(key => key.startsWith('velmar-theme-'))
}
