import type { CloudStore } from '../../core/cloud/store.ts'
import { changeFolders, folderStore, getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import { type FolderTree, fileItems, folderAncestry } from '../../core/folders/folder-tree.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { todayIso } from '../../core/time/dates.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import { type TeamChain, teamChainNames, waitForPastSeasons } from './chains.ts'
import { type FolderPath, pathMaker } from './folder-paths.ts'

// Each of these functions creates the missing folders of a chain (team, season, mesocycle). It returns the id of the deepest
// one, or '' without a team.

export async function ensureTeamFolders(
  store: CloudStore,
  tree: string,
  team: string,
  date: string,
): Promise<string> {
  await waitForPastSeasons(store, tree)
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

/** After the season's end, this is the team's own folder: in that of a past season, sessions couldn't get a future day. */
function ensureCurrentSeasonFolder(store: CloudStore, tree: string, team: string): Promise<string> {
  const { t: ses = '', tb = '' } = findTeamByName(visibleTeams(), team) ?? {}
  return ensureChains(store, tree, [{ team, ses: tb < todayIso() ? '' : ses, mes: '' }])
}

/** Creates the folders of several chains in one write, or writes nothing if all exist. Returns the last chain's folder. */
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
  // `changeFolders` runs this again on the stored tree, where another device may have created the folders already: the id of
  // the last run counts.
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

/** Removes needless blanks, which the names of automatic folders don't have. */
export function tidy(name: string): string {
  return name.trim().replace(/\s+/g, ' ')
}

/** Copies a session folder's path to the exercise folders, and puts the exercises into the last folder of the path. */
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
