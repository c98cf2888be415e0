import type { CloudStore } from '../../core/cloud/store.ts'
import { changeFolders, folderStore, getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import { type FolderTree, fileItems, folderAncestry } from '../../core/folders/folder-tree.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { todayIso } from '../../core/time/dates.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import { knowPastSeasons, type TeamChain, teamChainNames } from './chains.ts'
import { type FolderPath, pathMaker } from './folder-paths.ts'

// Each of these makes the folders that a chain lacks and returns the id of the deepest; without a team, none.

export async function ensureTeamFolders(
  store: CloudStore,
  tree: string,
  team: string,
  date: string,
): Promise<string> {
  await knowPastSeasons(store, tree)
  const { s, m } = teamChainNames(team, date)
  return ensureChains(store, tree, [{ team, ses: s, mes: m }])
}

export function ensureSeasonFolders(
  store: CloudStore,
  tree: string,
  team: string,
  season: string,
  mesocycle = '',
): Promise<string> {
  if (!season) return ensureCurrentSeasonFolder(store, tree, team)
  return ensureChains(store, tree, [{ team, ses: season, mes: mesocycle }])
}

/** The team's folder alone once the season is over: in a past season's folder a session can't get a future day. */
function ensureCurrentSeasonFolder(store: CloudStore, tree: string, team: string): Promise<string> {
  const { t: ses = '', tb = '' } = findTeamByName(visibleTeams(), team) ?? {}
  return ensureChains(store, tree, [{ team, ses: tb < todayIso() ? '' : ses, mes: '' }])
}

/** Several chains in one write, and no write when all are there. The id is that of the last chain. */
export async function ensureChains(
  store: CloudStore,
  tree: string,
  chains: readonly TeamChain[],
): Promise<string> {
  const paths = chains.map(pathOfChain).filter(path => path.length)
  if (!paths.length) return ''
  if (!getFolderStore().loaded) await loadFolders(store, tree)
  folderStore.assertWritable(tree)

  // A folder that somebody made under the same name becomes the automatic one.
  const makePath = pathMaker('tr', (found, { auto, team }) =>
    found.auto === auto ? found : { ...found, auto, team },
  )
  // The last run counts: `changeFolders` makes it on the stored tree, where another device may have made the folders already.
  let deepest = ''
  const withChains = (folders: FolderTree) =>
    paths.reduce((folders, path) => {
      const made = makePath(folders, path)
      deepest = made.id
      return made.tree
    }, folders)

  const shown = getFolderStore()
  if (withChains(shown) !== shown) await changeFolders(store, tree, withChains)
  return deepest
}

function pathOfChain(chain: TeamChain): FolderPath {
  const team = chain.team.trim()
  const steps = [
    { name: tidy(team), auto: 'team', team },
    { name: tidy(chain.ses), auto: 'season', team },
    { name: tidy(chain.mes), auto: 'meso', team },
  ] as const
  const end = steps.findIndex(step => !step.name)
  return end < 0 ? steps : steps.slice(0, end)
}

/** A name as automatic folders carry it. */
export function tidy(name: string): string {
  return name.trim().replace(/\s+/g, ' ')
}

/** Repeats a session folder's path among the exercise folders and files the exercises at its end. */
export async function mirrorExerciseFolders(
  store: CloudStore,
  tree: string,
  sessionFolderId: string,
  exerciseIds: readonly string[],
): Promise<string> {
  const path = folderAncestry(getFolderStore(), 'tr', sessionFolderId)
  if (!path.length || !exerciseIds.length) return ''
  const makePath = pathMaker('ex')
  let deepest = ''
  await changeFolders(store, tree, folders => {
    const made = makePath(folders, path)
    deepest = made.id
    return fileItems(made.tree, 'ex', exerciseIds, made.id)
  })
  return deepest
}
