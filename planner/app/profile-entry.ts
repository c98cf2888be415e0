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

/** Entering a profile and leaving it: one profile's data, options and marks at a time. */

/** Long enough to read whose data are coming. */
const GREETING_MS = 1000

/** Enters a profile; with `viewed`, to look at that profile's data. */
export async function enterProfile(profile: Profile, viewed?: Profile): Promise<void> {
  // The right PIN may have been typed just before a sign-out was done.
  if (!getApp().account) return
  setApp({ loading: { p: profile, ...(viewed && { asP: viewed }) } })
  // A profile made as the first administrator has been saved as a coach if another device was quicker.
  await openProfile(asListed(profile), viewed, sleep(GREETING_MS))
}

/**
 * `enterProfile` and `patchSelf` as the screens of one profile (or of none) get them. What these began may end after the
 * profile was left: it must not enter a profile then, nor change the one that is open by now.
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

  // From here on nothing of the profile before is shown, or written to.
  resetListStores()
  // The server may have fallen silent since the start. Only the server can answer for `opts/ui`, as that isn't followed.
  void cloudStore.hearServer(`${dataPath(prefs)}/opts/ui`, GREETING_MS).then(mayBeOld => {
    // If several profiles are entered during the silence, only the first gets `true`. It then updates whatever is shown.
    if (mayBeOld) void readShownAnew()
  })
  loadViewerMarks(cloudStore, dataPath(profile), isViewer(profile)).catch(() => {})
  followOptions(entry, prefs)
  await greeting
  if (entry !== latestEntry) return

  changeListViews(prefs !== profile)
  resetLoaded()
  showTree(dataPath(shown))
  // Another device's changes may have come meanwhile.
  const latestPrefs = asListed(prefs)
  applyProfilePrefs(latestPrefs)
  // Keeps the `on` that was ticked on this page: in another tab somebody else may have stored another.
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

/** A guest has nothing of its own to show. */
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

/** Leaves the profile for the chooser. */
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

/** Remembers since when the app has been left, for the lock that is due when somebody opens it anew. */
export function noteAway(isAway: boolean): void {
  if (!getApp().prof) return
  // Once another tab has been locked, this one is locked as well.
  if (devicePrefsStore.get(lockKey()) === true) lock()
  else if (isAway) devicePrefsStore.set(lockKey(), Date.now())
  else devicePrefsStore.del(lockKey())
}

/** Opens the profile that this device was left in: behind the lock, if the app was locked or the lock is due by now. */
export function resumeSession(profile: Profile): Promise<void> {
  const lockedOrLeft = devicePrefsStore.get(lockKey())
  // Counted up to when the page began to load: a slow start is no time away.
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
