import { reviewFingerprints } from '../accounts/profiles/fingerprint.ts'
import { firstAdministrator } from '../accounts/profiles/profile-form.ts'
import { authService } from '../accounts/sign-in/auth.ts'
import { handover, takeGoogleReturn } from '../accounts/sign-in/handover.ts'
import { isSigningUp } from '../accounts/sign-in/unfinished-signup.ts'
import { sleep, whenIdle } from '../core/base/pace.ts'
import { isWithoutData } from '../core/cloud/cloud-error.ts'
import {
  closeCloud,
  cloudStore,
  fetchDatabaseCode,
  openCloud,
  readServerDoc,
  reloadIfCloudStopped,
} from '../core/cloud/signed-in.ts'
import { saveUiOptions } from '../core/lists/ui-options.ts'
import {
  holdsNoProfile,
  markOnboarded,
  metaPath,
  profilesPath,
  readServerProfiles,
} from '../core/profile/account-docs.ts'
import type { Account, PendingSignup } from '../core/profile/context.ts'
import { takeEarlierWork } from '../core/profile/earlier-work.ts'
import { editorLeaveHook } from '../core/profile/editor-handover.ts'
import { keepComingSessions } from '../core/sessions/coming-sessions.ts'
import { clubServices } from '../core/teams/club-services.ts'
import { accountKey, freshChooser, getApp, nobody, setApp } from './app-state.ts'
import { followCloud, readShownAnew } from './follow-cloud.ts'
import { followProfiles } from './follow-profiles.ts'
import { fetchScreens } from './lazy-screen.tsx'
import { enterProfile, keptSession, noteAway, openProfile, resumeSession } from './profile-entry.ts'
import { isPreference, loadProfiles, reloadProfiles, saveProfiles, unsavedOf } from './profile-list.ts'
import { withinSignInLimit } from './sign-in-limit.ts'
import { followOtherTabs, forgetAccount, untilLastAccountForgotten } from './sign-out.ts'

/** The way from a cold start, or from a sign-in, to a usable app. */

export async function boot(): Promise<void> {
  fetchDatabaseCode().catch(() => {})
  forgetLegacyDatabase()
  void takeEarlierWork()
  clubServices.setClubCloud(cloudStore)
  followCloud()
  followOtherTabs()
  followPauses()
  followProfiles()
  keepComingSessions(cloudStore)
  window.addEventListener('pageshow', shown => reloadIfCloudStopped(shown, releaseEditor))
  const isSlow = await withinSignInLimit(() => authService.ready()).catch(() => false)
  // Fetched early: while people type their password, and while there is a network.
  void fetchScreens()
  const back = takeGoogleReturn()
  const account = authService.current()
  if (back === 'signup') return setApp({ phase: 'signup' })
  const pending = authService.pending()
  if (pending) return goOnSigningUp(pending, 2)
  if (!account) return setApp({ phase: 'login' })

  try {
    await openCloud()
  } catch {
    return setApp({ account, bootErr: LOAD_FAILED })
  }
  if (await isAbandoned(account.uid)) {
    if (await isSigningUp()) return goOnSigningUp(account, 3)
    await authService.dropAbandoned()
    return forgetAccount(account.uid)
  }
  setApp({ account })
  // If the sign-in service hasn't answered in time, the start doesn't wait for the database's server as well.
  void outlastSilence(account, isSlow ? 0 : SILENCE_MS)
  await retryBoot()
  if (back === 'delete' && !getApp().bootErr) setApp({ dlg: { k: 'acdel' } })
}

async function releaseEditor(): Promise<void> {
  await editorLeaveHook.flush?.()
  editorLeaveHook.release?.()
}

function goOnSigningUp({ email }: Account, step: 2 | 3): void {
  handover.email = email
  handover.step = step
  setApp({ phase: 'signup' })
}

/** Loads the account, or shows why that has failed. */
export async function retryBoot(): Promise<void> {
  const { account } = getApp()
  if (!account) return
  await openCloudOrReload()
  try {
    await loadAccount(account)
  } catch (error) {
    setApp({ bootErr: isWithoutData(error) ? error.message : LOAD_FAILED })
  }
}

/** Some browsers don't ask again for code that they failed to fetch, until the page is loaded anew. */
async function openCloudOrReload(): Promise<void> {
  await openCloud().catch(() => {
    location.reload()
    return new Promise(() => {})
  })
}

const LOAD_FAILED = 'No se pudieron cargar tus datos. Comprueba la conexión a Internet e inténtalo de nuevo.'

/** Loads the account that has just signed in, or was just signed up. */
export async function afterAuth(signup?: PendingSignup): Promise<void> {
  await untilLastAccountForgotten()
  const account = authService.current()
  if (!account) return
  setApp({ account })
  try {
    await openCloudOrReload()
    await loadAccount(account, signup)
  } catch (error) {
    setApp(nobody)
    await closeCloud()
    throw error
  }
}

async function loadAccount(account: Account, signup?: PendingSignup): Promise<void> {
  const { uid, email } = account
  void fetchScreens().then(fetchReportCodeWhenIdle)
  // Another device may have finished the same sign-up, and the club may have been filled in since.
  if (signup?.club?.logo && !(await readServerProfiles(cloudStore, uid)).length)
    await clubServices.saveSignupClub(uid, signup.club)
  const club = clubServices.loadClubForProfile(uid).then(
    () => void clubServices.rememberClubCard(),
    () => {},
  )
  await loadProfiles(uid)
  // Waits for the club's crest, but only for a second: people can also choose their profile without it.
  await Promise.race([club, sleep(1000)])

  const { profs } = getApp()
  const admin = profs.find(profile => profile.admin)
  const keep = keptSession()
  const kept = keep.on ? profs.find(({ id }) => id === keep.pid) : undefined
  reviewFingerprints(profs, keep.pid)
  setApp({ bootErr: undefined, wel: freshChooser, dlg: undefined, keep })
  if (signup && !admin) return enterFirstProfile(account, signup)
  setApp({ phase: 'welcome' })
  if (!admin) return setApp({ dlg: { k: 'pform', mode: 'new', first: true } })

  authService.setAdminName(email, admin.name)
  void markOnboarded(cloudStore, uid)
  if (kept) await resumeSession(kept)
}

async function enterFirstProfile({ uid, email }: Account, signup: PendingSignup): Promise<void> {
  const { club, setup } = signup
  const profile = await firstAdministrator(signup, getApp().profs)
  await saveProfiles([], [profile])
  authService.setAdminName(email, profile.name)
  void markOnboarded(cloudStore, uid)
  if (setup) {
    const { name = '', logo = '', c1 = '' } = club ?? {}
    setApp({ onb: { name, logo, c1 } })
    await openProfile(profile)
  } else {
    setApp({ phase: 'welcome' })
    await enterProfile(profile)
  }
}

/**
 * Whether the app was closed after the sign-up, before the first profile was made. Only the server can say that; it
 * isn't asked where this device has already seen profiles of the account.
 */
async function isAbandoned(uid: string): Promise<boolean> {
  if (!(await unsavedOf(uid)).every(isPreference)) return false
  const seen = await cloudStore
    .doc(profilesPath(uid))
    .getFromCache()
    .catch(() => undefined)
  if (seen && !holdsNoProfile(seen.data())) return false
  const profiles = await readServerDoc(profilesPath(uid), 10_000)
  if (!profiles || !holdsNoProfile(profiles.data)) return false
  const meta = await readServerDoc(metaPath(uid))
  return meta?.exists === false
}

/** How long the start waits for the server's first answer if this device has a copy of the data. */
const SILENCE_MS = 1500

/** If the server is silent, the app starts with the device's copy. Account and data are checked once there is an answer. */
async function outlastSilence({ uid }: Account, patience: number): Promise<void> {
  if (!(await cloudStore.hearServer(profilesPath(uid), patience))) return
  await authService.ready().catch(() => {})
  if (authService.current()?.uid === uid) catchUp()
}

/** Reads again what came from the device's copy while the server didn't answer, and writes what couldn't be written. */
function catchUp(): void {
  void readShownAnew()
  const uid = accountKey()
  if (uid) reloadProfiles(uid).catch(() => {})
}

/** If the app was in the background for longer, the device may have slept, and lost its connection without noticing. */
const SLEEP_MS = 10_000

/** Saves when the app goes to the background, as it may be ended there, and reconnects when it comes back. */
function followPauses(): void {
  let leftAt = 0
  window.addEventListener('online', () => cloudStore.followAnew().then(catchUp))
  document.addEventListener('visibilitychange', () => {
    noteAway(document.hidden)
    if (document.hidden) {
      leftAt = Date.now()
      void saveUiOptions()
    } else if (Date.now() - leftAt > SLEEP_MS) void cloudStore.followAnew()
  })
}

/** Deletes the database that earlier versions of the app have left on the device. */
function forgetLegacyDatabase(): void {
  try {
    indexedDB.deleteDatabase('velmar-norba')
  } catch {
    // There is none where storage is refused.
  }
}

/** Lets reports be made offline. If this fails, the code is fetched when a report is first asked for. */
function fetchReportCodeWhenIdle(): void {
  whenIdle()
    .then(() => import('../report/pdf/build-report.ts'))
    .then(code => code.fetchReportCode())
    .catch(() => {})
}
