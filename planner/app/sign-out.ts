import { removeLocal, removeLocalWhere } from '../../common/local-storage.ts'
import { treeOwners } from '../accounts/profiles/admin-change.ts'
import { authService } from '../accounts/sign-in/auth.ts'
import { sleep } from '../core/base/pace.ts'
import { closeCloud, cloudAuth, cloudStore, readServerDoc, sentMarksPath } from '../core/cloud/signed-in.ts'
import { resetUiOptions, saveUiOptions } from '../core/lists/ui-options.ts'
import {
  isOnboardedHere,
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
import { isPreference, keepUnsaved, uploadProfiles } from './profile-list.ts'

/** Signing out, and deleting the account. Afterwards nothing of it is left in memory or in the device's copy of the data. */

const LOSE_CHANGES = `Tienes cambios que aún no se han subido a la nube. Si cierras sesión ahora se perderán.

¿Cerrar sesión de todos modos?`

let leaving: Promise<void> | undefined
let closing: Promise<void> | undefined

/** Stays signed in if the user would rather keep changes that are still to be uploaded. */
export function signOut(): Promise<void> {
  leaving ??= leaveAccount().finally(() => {
    leaving = undefined
  })
  return leaving
}

/** Settles once the last account's data are deleted from the device. The next account's may be loaded only then. */
export async function untilLastAccountForgotten(): Promise<void> {
  await closing
}

async function leaveAccount(): Promise<void> {
  await Promise.all([saveUiOptions(), uploadProfiles()])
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

/** How long another device may take to delete the account itself after having deleted its data. */
const DELETION_SECONDS = 10

/** The account that this page is deleting, or checking for existence: `followOtherTabs` must not reload the page for it. */
let leavingUid = ''

/** Without `password`, the coach confirms the deletion with Google. If anything fails, the account is kept. */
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
 * Whether the account still exists. This is checked before its first profile is made: another device may have deleted the
 * account, and then this one signs out. Fails when the server can't be asked.
 */
export async function checkAccountExists(): Promise<boolean> {
  // While this page is deleting the account, or checking it already, no profile may be made.
  if (leavingUid) return false
  const uid = accountKey()
  leavingUid = uid
  try {
    for (let second = 0; second < DELETION_SECONDS; second++) {
      if (!(await authService.exists())) break
      // If the account's document at `metaPath` is missing, another device is deleting the account: wait for that.
      const isBeingDeleted = isOnboardedHere(uid) && (await readServerDoc(metaPath(uid)))?.exists === false
      if (!isBeingDeleted) return true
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
  await uploadProfiles()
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
 * Reloads the page when another tab signs out, or in with another account: the device's copy of the data is gone, and
 * whatever was written here would be lost.
 */
export function followOtherTabs(): void {
  let signedIn: string | undefined
  cloudAuth.onAuthStateChanged(user => {
    const before = signedIn
    signedIn = user?.uid
    if (!before || before === signedIn || before !== accountKey() || before === leavingUid) return
    // Unsaved changes of the club or an editor can't be saved any more: they must not hold up the reload with a question.
    clubServices.resetClubStore()
    editorLeaveHook.release?.()
    void closeCloud()
    location.reload()
  })
}

/** Returns to the login screen, as if the account had never been used on this device. */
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
