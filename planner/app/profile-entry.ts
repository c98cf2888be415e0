import { sleep } from '../core/base/pace.ts'
import { recordOf, textOf } from '../core/base/stored.ts'
import { cloudStore } from '../core/cloud/signed-in.ts'
import { getExerciseStore, patchExerciseStore } from '../core/exercises/exercise-store.ts'
import { blockGroupsState, setBlockGroupsState } from '../core/lists/block-groups.ts'
import { bindUiOptions, getUiOptions } from '../core/lists/ui-options.ts'
import { loadViewerMarks } from '../core/lists/viewer-marks.ts'
import { applyProfilePrefs, preferredSort } from '../core/profile/apply-prefs.ts'
import type { AppContext, KeepSession } from '../core/profile/context.ts'
import { devicePrefsStore } from '../core/profile/device-prefs.ts'
import { startViewOf } from '../core/profile/prefs.ts'
import { type Profile, prefsProfile } from '../core/profile/profile.ts'
import { isViewer, maySee, viewableProfiles } from '../core/profile/roles.ts'
import { getSessionStore, patchSessionStore, restoreSort } from '../core/sessions/session-store.ts'
import { resetListStores, showTree } from '../core/shown-tree.ts'
import { clubServices } from '../core/teams/club-services.ts'
import { wipeRequest } from '../library/backup/wipe-request.ts'
import { resetLoaded } from '../shell/views/loading-gate.ts'
import { accountKey, dataPath, getApp, nobodyIn, setApp, showView } from './app-state.ts'
import { isLockDue } from './auto-lock.ts'
import { readShownAnew } from './follow-cloud.ts'
import { asListed, patchSelf } from './profile-list.ts'

/** Entering, locking and leaving profiles. */

/** How long the greeting stays at least: long enough to read whose data are being opened. */
const GREETING_MS = 1000

/** Enters a profile; with `viewed`, to look at that profile's data. */
export async function enterProfile(profile: Profile, viewed?: Profile): Promise<void> {
  // A sign-out may have finished since the right PIN was typed.
  if (!getApp().account) return
  setApp({ loading: { p: profile, ...(viewed && { asP: viewed }) } })
  // If another device has made an administrator first, the one made here was saved as a coach.
  await openProfile(asListed(profile), viewed, sleep(GREETING_MS))
}

/**
 * `enterProfile` and `patchSelf` for the screens of one profile (or of none). Work that these screens began may end after
 * the coach has left the profile. It must not enter another profile then, nor change the one that is open instead.
 */
export function actionsOf(prof: Profile | undefined): Pick<AppContext, 'enterProfile' | 'patchSelf'> {
  const hasLeft = () => getApp().prof?.id !== prof?.id
  return {
    enterProfile: async (...asked) => (hasLeft() ? undefined : enterProfile(...asked)),
    async patchSelf(change) {
      if (hasLeft()) throw new Error('sin perfil')
      return patchSelf(change)
    },
  }
}

let latestEntry = 0

/** Enters a profile without the greeting. */
export async function openProfile(
  profile: Profile,
  viewed?: Profile,
  greeting?: Promise<void>,
): Promise<void> {
  const entry = ++latestEntry
  setApp({ wel: { ...getApp().wel, busy: true }, dlg: undefined })
  const shown = viewed ?? firstViewed(profile)
  const prefs = prefsProfile(profile, shown) ?? profile

  // From here on, nothing of the previous profile is shown or written to.
  resetListStores()
  // Finds out whether the server still answers. `opts/ui` isn't followed, so no answer about it comes from memory.
  void cloudStore.hearServer(`${dataPath(prefs)}/opts/ui`, GREETING_MS).then(mayBeOld => {
    // If several profiles are entered while the server is silent, only the first gets `true`. It updates whatever is shown.
    if (mayBeOld) void readShownAnew()
  })
  loadViewerMarks(cloudStore, dataPath(profile), isViewer(profile)).catch(() => {})
  followOptions(entry, prefs)
  await greeting
  if (entry !== latestEntry) return

  changeListViews(prefs !== profile)
  resetLoaded()
  showTree(dataPath(shown))
  // Another device may have changed the preferences during the greeting.
  const latestPrefs = asListed(prefs)
  applyProfilePrefs(latestPrefs)
  // Stores the `on` that was ticked on this page: another tab may have stored a different one since.
  if (!viewed) setKeep({ on: getApp().keep.on, pid: profile.id })
  showView(viewed && prefs === profile ? 'dash' : startViewOf(latestPrefs))
  setApp({
    phase: 'app',
    prof: asListed(profile),
    datap: asListed(shown),
    loading: undefined,
    wel: { unlocked: true, manage: false, busy: false },
    entries: entry,
  })
}

/** Doesn't wait for the stored sorting of the lists, which may have to queue behind another profile's pictures. */
function followOptions(entry: number, prefs: Profile): void {
  const options = bindUiOptions(cloudStore, dataPath(prefs), ({ sort, ...others }) => ({
    ...others,
    sort: preferredSort(asListed(prefs), sort),
  }))
  restoreSort(getUiOptions().sort)
  void options.then(({ sort }) => {
    if (entry === latestEntry) restoreSort(sort)
  })
}

/** A guest has no data of its own: it begins with the first profile that it may see. */
function firstViewed(profile: Profile): Profile {
  if (!isViewer(profile)) return profile
  const { profs } = getApp()
  const [first] = viewableProfiles(profile, profs)
  return profs.find(({ id }) => id === first) ?? profile
}

/** Looks at another profile's data, or at one's own again. */
export function viewAs(profileId: string): void {
  const { prof, profs } = getApp()
  const target = profs.find(({ id }) => id === profileId)
  if (!prof || !target || !maySee(prof, profileId, profs)) return
  void enterProfile(prof, target.id === prof.id ? undefined : target)
}

/** Leaves the profile and shows the profile chooser. */
export function switchProfile(): void {
  leaveProfile()
  setKeep({ on: false })
  setApp({ phase: 'welcome' })
  clubServices.loadClubForProfile(accountKey()).catch(() => {})
}

export function lock(): void {
  const { prof, phase } = getApp()
  if (!prof?.pin || phase !== 'app') return
  devicePrefsStore.set(lockKey(), true)
  setApp({ locked: true })
}

export function unlock(): void {
  devicePrefsStore.del(lockKey())
  setApp({ locked: false })
}

/** Remembers when the app was left: if that was too long ago, it is locked when somebody opens it again. */
export function noteAway(isAway: boolean): void {
  if (!getApp().prof) return
  // Once another tab has been locked, this one is locked as well.
  if (devicePrefsStore.get(lockKey()) === true) lock()
  else if (isAway) devicePrefsStore.set(lockKey(), Date.now())
  else devicePrefsStore.del(lockKey())
}

/** Opens the profile that was last open on this device; locked, if it was locked or has been left for too long. */
export function resumeSession(profile: Profile): Promise<void> {
  const lockedOrLeft = devicePrefsStore.get(lockKey())
  // The time away ends when the page begins to load: a slow start must not lock the app.
  const isDue = isLockDue(profile.prefs?.alock, performance.timeOrigin - Number(lockedOrLeft))
  const locked = !!profile.pin && (lockedOrLeft === true || isDue)
  if (locked) devicePrefsStore.set(lockKey(), true)
  setApp({ locked })
  return enterProfile(profile)
}

/** Closes the profile, and cancels an entry that is under way and an open question about a backup. */
export function leaveProfile(): void {
  latestEntry++
  unlock()
  wipeRequest.getState()?.answer(false)
  showTree('')
  void loadViewerMarks(cloudStore, '', false)
  showView('dash')
  setApp(nobodyIn)
}

interface ListViews {
  readonly trv: 'list' | 'grid'
  readonly xv: 'list' | 'grid'
  readonly groups: 'open' | 'closed'
}

/** The administrator's own list views, kept while another profile is visited with that profile's preferences. */
let ownViews: ListViews | undefined

function changeListViews(isVisit: boolean): void {
  if (isVisit) {
    ownViews ??= { trv: getSessionStore().trv, xv: getExerciseStore().xv, groups: blockGroupsState() }
    showListViews({ trv: 'list', xv: 'grid', groups: 'open' })
  } else if (ownViews) {
    showListViews(ownViews)
    ownViews = undefined
  }
}

function showListViews({ trv, xv, groups }: ListViews): void {
  patchSessionStore({ trv })
  patchExerciseStore({ xv })
  setBlockGroupsState(groups)
}

/** Whether this device opens straight into a profile of the account, and which. */
export function keptSession(): KeepSession {
  const { on, pid } = recordOf(devicePrefsStore.get(keepKey()))
  return { on: on === true, ...(textOf(pid) && { pid: textOf(pid) }) }
}

export function setKeep(keep: KeepSession): void {
  devicePrefsStore.set(keepKey(), keep)
  setApp({ keep })
}

function keepKey(): string {
  return `keep-${accountKey()}`
}

function lockKey(): string {
  return `locked-${accountKey()}`
}
