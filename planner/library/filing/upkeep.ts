import type { CloudStore } from '../../core/cloud/store.ts'
import { changeFolders, folderStore, getFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, type FolderTree, findFolder } from '../../core/folders/folder-tree.ts'
import type { PlansBeforeChange } from '../../core/teams/team-folders.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { namesOf, recordTeamNames } from '../../core/teams/team-names.ts'
import { allTeams, visibleTeams } from '../../core/teams/team-store.ts'
import { waitForPastSeasons } from './chains.ts'
import { ensureChains } from './ensure-folders.ts'
import { withoutTwins } from './folder-paths.ts'
import { followRenames, showNewNames } from './follow-renames.ts'
import { followTimetables } from './follow-timetables.ts'
import { overdueRenames } from './former-names.ts'
import { reconcileTeamPlacements } from './placements.ts'
import { folderKey, pendingFolderRemovals, pendingTeamRemovals } from './removal-choices.ts'
import { bringBackContent, removeGoneMesocycles, removeTeam, withoutFolders } from './remove-folders.ts'
import { matchTeams, type NamedTeam, type TeamChange, teamRenames } from './renames.ts'

/** Makes the folders of the teams' current seasons, joins duplicate ones, and deletes empty ones that lost their parent. */
export async function syncTeamFolders(
  store: CloudStore,
  tree: string,
  teams: readonly NamedTeam[],
): Promise<void> {
  const tidied = (folders: FolderTree) => withoutTwins(withoutFolders(folders, orphansOf(folders)))
  if (orphansOf(getFolderStore()).length || withoutTwins(getFolderStore()) !== getFolderStore())
    await changeFolders(store, tree, tidied)
  const chains = teams.flatMap(({ n, t, ms }) =>
    ['', ...ms.map(mesocycle => mesocycle.n)].map(mes => ({ team: n, ses: t, mes })),
  )
  await ensureChains(store, tree, chains)
}

function orphansOf(tree: FolderTree): string[] {
  const inUse = new Set([...tree.fm.values(), ...tree.fd.tr.map(folder => folder.parent)])
  const isOrphan = ({ id, auto, parent }: Folder) =>
    (auto === 'season' || auto === 'meso') && !findFolder(tree, 'tr', parent) && !inUse.has(id)
  return tree.fd.tr.filter(isOrphan).map(folder => folder.id)
}

/**
 * Updates folders, days, notes and the season archive after a change of the teams, once that is `saved`. If the page ends
 * before all of them are updated, `followFormerNames` does the rest at the next start.
 */
export async function applyClubTeamChanges(
  store: CloudStore,
  tree: string,
  before: readonly ListedTeam[],
  after: readonly ListedTeam[],
  saved?: Promise<unknown>,
  known?: PlansBeforeChange,
): Promise<void> {
  const changes = matchTeams(before, after).map(withChoices)
  // Stores the coach's choices for the folders before any is deleted: if the page ends first, the next start knows them.
  const removed = before.flatMap(team => {
    const gone = !after.some(({ id }) => id === team.id) && pendingTeamRemovals.get(team.n)
    return gone ? { ...team, gone } : []
  })
  const reduced = changes.map(({ was }) => was).filter(({ ms }) => ms.some(({ gone }) => gone))
  recordTeamNames(store, tree, [...removed, ...reduced]).catch(() => {})
  showNewNames(tree, teamRenames(changes), known)
  const isSaved = await Promise.resolve(saved).then(
    () => true,
    () => false,
  )
  // If the profile was left meanwhile, its teams' former names are replaced when it is entered again.
  if (getFolderStore().tree !== tree) return
  if (isSaved) await followTimetables(store, tree, before, after)
  await waitForPastSeasons(store, tree)
  folderStore.assertWritable(tree)
  const shown = after.filter(team => !team.hid)
  // Removals come first: a rename of the same save may take a name that they set free.
  const failures = await removeGoneTeams(store, tree, before, shown)
  await removeGoneMesocycles(store, tree, changes)
  // The change of the teams failed: shows the old names again.
  if (!isSaved) return showNewNames(tree, teamRenames(matchTeams(after, before)))
  folderStore.assertWritable(tree)
  const overdue = await overdueRenames(store, tree, before, after)
  failures.push(await followRenames(store, tree, [...changes, ...overdue], known))
  await syncTeamFolders(store, tree, shown)
  for (const { was, is } of changes) {
    const isNew = ({ id }: { id: string }) => !was.ms.some(other => other.id === id)
    for (const mesocycle of is.ms.filter(isNew)) await bringBackContent(store, tree, is, mesocycle)
  }
  // Skipped if the teams have been renamed again: this would make folders with names that existing ones will soon get.
  if (namesOf(shown) === namesOf(visibleTeams())) await reconcileTeamPlacements(store, tree)

  // Says why the season archive couldn't be changed. Thrown last, so that everything else is done.
  const failure = failures.find(Boolean)
  if (failure) throw new Error(failure)
}

async function removeGoneTeams(
  store: CloudStore,
  tree: string,
  before: readonly NamedTeam[],
  after: readonly NamedTeam[],
) {
  const failures: string[] = []
  for (const [name, choice] of [...pendingTeamRemovals]) {
    const owner = before.find(team => team.n === name)
    // Teams from before are compared by their ids: one that has just taken the removed team's name doesn't inherit its days.
    const stays = ({ id, n }: NamedTeam) =>
      owner && before.some(team => team.id === id) ? id === owner.id : n === name
    if (after.some(stays)) continue
    pendingTeamRemovals.delete(name)
    if (allTeams().some(team => !team.hid && stays(team))) continue
    failures.push(await removeTeam(store, tree, owner ?? { id: '', n: name }, choice))
  }
  return failures
}

/** Adds to each removed mesocycle what the coach chose for its folder. */
function withChoices(change: TeamChange): TeamChange {
  const { was, is } = change
  // Switching a team off keeps or removes all of its folders, which `removeGoneTeams` sees to.
  if (!is.t || is.t !== was.t || is.hid !== was.hid) return change
  const ms = was.ms.map(cycle => {
    if (!cycle.id || !cycle.n.trim() || is.ms.some(({ id }) => id === cycle.id)) return cycle
    const key = folderKey(is.n, is.t, cycle.n)
    const gone = pendingFolderRemovals.get(key) ?? 'keep'
    pendingFolderRemovals.delete(key)
    return { ...cycle, gone }
  })
  return { was: { ...was, ms }, is }
}
