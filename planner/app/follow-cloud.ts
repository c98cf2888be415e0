import { clubDoc, ownClubDoc } from '../club/base/club-store.ts'
import { seasonArchive } from '../club/base/season-archive.ts'
import { lastSegment } from '../core/cloud/encode.ts'
import { cloudStore, onCloudEvent } from '../core/cloud/session.ts'
import { exerciseStore } from '../core/exercises/exercise-store.ts'
import { folderStore } from '../core/folders/folder-store.ts'
import { adminTreePath, profilesPath } from '../core/profile/account-docs.ts'
import { listCollections, reloadCollection } from '../core/shown-tree.ts'
import { reloadKits } from '../core/teams/kits-store.ts'
import { getTeamStore, setCarriedTeams, teamStore } from '../core/teams/team-store.ts'
import { takeGivenTeams } from '../core/teams/team-sync.ts'
import { ownListsStore } from '../editing/own-lists/own-lists-store.ts'
import { accountKey, appStore, dataPath, getApp } from './app-state.ts'
import { reloadProfiles } from './profile-list.ts'

/** What other devices change of whatever is shown here, shows within a moment: it is followed, and read again. */

/** A start has the line to itself: the lists are read first, the exercises last. */
const START_MS = 1500

/** Changes come in bursts: a renamed team is one on each of its days. */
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
        end = cloudStore.follow(pathsOf(uid, tree))
      }, START_MS)
  }
  appStore.subscribe(followShown)
  exerciseStore.subscribe(followShown)
}

function pathsOf(uid: string, tree: string): string[] {
  const below = (root: string, names: readonly string[]) => names.map(name => `${root}/${name}`)
  const club = below(`${adminTreePath(uid)}/opts`, Object.keys(clubOptions))
  const own = tree ? [...below(`${tree}/opts`, Object.keys(ownOptions)), ...below(tree, listCollections)] : []
  return [...new Set([profilesPath(uid), ...club, ...own])]
}

type ShownStore = Pick<typeof folderStore, 'refresh'> & { getState(): { readonly tree: string } }

const readAgain = (store: ShownStore) => () => store.refresh(store.getState().tree, cloudStore)

async function readLists(): Promise<void> {
  const tree = dataPath()
  await Promise.all([folderStore, ownListsStore].map(store => store.refresh(tree, cloudStore)))
}

async function readTeams(): Promise<void> {
  const { tree, binding } = getTeamStore()
  if (binding) await teamStore.refresh(tree, cloudStore, binding)
}

/**
 * What is followed of the administrator's options, and what reads it again. A coach's teams begin with the seasons, kits
 * and staff that are planned there.
 */
const clubOptions = { club: readAgain(clubDoc), eqclub: readTeams, equipos: readTeams, eqx_todos: readTeams }

/** The same of the shown profile's. */
const ownOptions = {
  lists: readLists,
  equipos: readTeams,
  eqx_todos: readTeams,
  temporadas: readAgain(seasonArchive),
  inst: readAgain(ownClubDoc),
}

const reloads = new Map(Object.entries({ ...clubOptions, ...ownOptions }))

async function reload(path: string): Promise<void> {
  const uid = accountKey()
  if (path === profilesPath(uid)) {
    await reloadProfiles(uid)
    const { binding, noted = [] } = getTeamStore()
    if (binding?.base !== dataPath()) return
    const teams = getApp().datap?.teams
    setCarriedTeams(teams)
    return takeGivenTeams(teams?.filter(id => !noted.includes(id)) ?? [])
  }
  const name = lastSegment(path)
  const reloadOption = reloads.get(name)
  if (reloadOption) await reloadOption()
  else if (name.startsWith('eqx_')) await reloadKits(path)
  else await reloadCollection(cloudStore, path)
}
