import { clubDoc, ownClubDoc } from '../club/base/club-store.ts'
import { seasonArchive } from '../club/base/season-archive.ts'
import { sameJson } from '../core/base/same-json.ts'
import { lastSegment } from '../core/cloud/encode.ts'
import { cloudStore, onCloudEvent } from '../core/cloud/signed-in.ts'
import type { CloudStore } from '../core/cloud/store.ts'
import { exerciseStore } from '../core/exercises/exercise-store.ts'
import { folderStore } from '../core/folders/folder-store.ts'
import { reloadViewerMarks } from '../core/lists/viewer-marks.ts'
import { adminTreePath, profilesPath } from '../core/profile/account-docs.ts'
import { comingSessionsFetched } from '../core/sessions/coming-sessions.ts'
import { listStores, reloadLists } from '../core/shown-tree.ts'
import { reloadKits } from '../core/teams/kits-store.ts'
import { getTeamStore, setCoachedTeams, teamStore } from '../core/teams/team-store.ts'
import { loadTeamStore, takeGivenTeams } from '../core/teams/team-sync.ts'
import { ownListsStore } from '../editing/own-lists/own-lists-store.ts'
import { accountKey, appStore, dataPath, getApp } from './app-state.ts'
import { reloadProfiles } from './profile-list.ts'

/** Follows the documents that are shown, and reads them again when another device has changed them. */

/** How long to wait before following, at the start and when another profile is opened: reading the data comes first. */
const START_MS = 1500

/** Changes come in bursts: renaming a team changes each of its days. */
const BURST_MS = 200

export function followCloud(): void {
  const due = new Set<string>()
  onCloudEvent('velmar-cloud-synced', ({ path }) => {
    if (due.has(path)) return
    due.add(path)
    setTimeout(() => {
      due.delete(path)
      reload(path).catch(() => {})
    }, BURST_MS)
  })
  let shown = ''
  let pause: ReturnType<typeof setTimeout> | undefined
  let end = () => {}
  const followShown = () => {
    const { loaded, tree: readTree } = exerciseStore.getState()
    const uid = accountKey()
    const tree = loaded && readTree === dataPath() ? readTree : ''
    if (shown === `${uid} ${tree}`) return
    shown = `${uid} ${tree}`
    clearTimeout(pause)
    end()
    end = () => {}
    if (uid)
      pause = setTimeout(() => {
        end = cloudStore.follow([profilesPath(uid), ...shownStores(uid, tree).keys()])
      }, START_MS)
  }
  appStore.subscribe(followShown)
  exerciseStore.subscribe(followShown)
}

/** A store of data on the screen, which can read them again. */
interface ShownStore {
  getState(): { readonly tree: string }
  refresh(tree: string, store: CloudStore): Promise<void>
}

const teams: ShownStore = {
  getState: getTeamStore,
  async refresh(tree, store) {
    const { binding } = getTeamStore()
    if (binding) await teamStore.refresh(tree, store, binding)
  },
}

/** The stores that show the profile's data, by the documents' paths below its tree. */
const profileStores: Record<string, ShownStore | readonly ShownStore[]> = {
  ...listStores,
  'opts/lists': [folderStore, ownListsStore],
  'opts/equipos': teams,
  'opts/eqx_todos': teams,
  'opts/temporadas': seasonArchive,
  'opts/inst': ownClubDoc,
}

/**
 * The same for the account's main tree. It is followed whichever profile is open, since a team that the administrator gives
 * to a coach starts with the season, kits and staff of that tree.
 */
const clubStores: typeof profileStores = {
  'opts/club': clubDoc,
  'opts/eqclub': teams,
  'opts/equipos': teams,
  'opts/eqx_todos': teams,
}

function shownStores(uid: string, tree: string): Map<string, readonly ShownStore[]> {
  const below = (root: string, stores: typeof profileStores) =>
    Object.entries(stores).map(([path, shown]) => [`${root}/${path}`, [shown].flat()] as const)
  return new Map([...below(adminTreePath(uid), clubStores), ...(tree ? below(tree, profileStores) : [])])
}

const readAgain = (store: ShownStore) => store.refresh(store.getState().tree, cloudStore)

async function reload(path: string): Promise<void> {
  const uid = accountKey()
  if (path === profilesPath(uid)) {
    await reloadProfiles(uid)
    const { binding, coached, coachedInProfile: coachedBefore = [] } = getTeamStore()
    const teams = getApp().datap?.teams
    // If this device has chosen these teams itself, there is nothing to take over. Doing so would disturb its next choice,
    // which may be under way.
    if (binding?.base !== dataPath() || sameJson(teams, coached)) return
    setCoachedTeams(teams)
    return takeGivenTeams(teams?.filter(id => !coachedBefore.includes(id)) ?? [])
  }
  const stores = shownStores(uid, dataPath()).get(path)
  if (stores) await Promise.all(stores.map(readAgain))
  else if (lastSegment(path).startsWith('eqx_')) await reloadKits(path)
}

/**
 * After an outage, reads again whatever is shown. The lists come before the teams: reading the teams also updates their
 * folders and days, which must not be done with old lists. What can't be read stays as it is.
 */
export async function readShownAnew(): Promise<void> {
  reloadViewerMarks(cloudStore).catch(() => {})
  await reloadLists(cloudStore)
  const others = new Set([...shownStores(accountKey(), dataPath()).values()].flat())
  for (const store of [teams, ...Object.values(listStores)]) others.delete(store)
  await Promise.allSettled([...[...others].map(readAgain), loadTeamStore()])
  // A new device may still lack the exercise library, which is read last.
  if (exerciseStore.getState().loaded) return
  await comingSessionsFetched()
  await readAgain(exerciseStore).catch(() => {})
}
