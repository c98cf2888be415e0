import { archivedSeasonsOf, seasonArchive } from '../../club/base/season-archive.ts'
import { unknownTeams } from '../../core/agenda/unknown-teams.ts'
import { sameName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import type { Folder } from '../../core/folders/folder-tree.ts'
import { teamDocPath } from '../../core/teams/team-docs.ts'
import { mergedTeams } from '../../core/teams/team-lists.ts'
import { normalizeOwnTeamList } from '../../core/teams/team-model.ts'
import { namesOf, teamOnceNamed } from '../../core/teams/team-names.ts'
import { allTeams, readTeamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { findTeamByName, typedTeam } from '../../core/time/seasons.ts'
import { waitForPastSeasons } from './chains.ts'
import { tidy } from './ensure-folders.ts'
import { followRenames, showNewNames } from './follow-renames.ts'
import { removeGoneMesocycles, removeTeam } from './remove-folders.ts'
import { folderRenames, type NamedTeam, type TeamChange, teamRenames } from './renames.ts'
import { teamFolderInfo } from './team-usage.ts'

/**
 * Renames days, notes, folders and past seasons that still have a team's former name, because the page was closed too
 * early, the team was switched off, or another device went on with the old name. `teams` are the visible ones: if their
 * names change meanwhile, the next call does the rest. Returns whether something is left for a later look.
 */
export async function followFormerNames(
  store: CloudStore,
  tree: string,
  teams: readonly NamedTeam[],
): Promise<boolean> {
  const knowsSeasons = await waitForPastSeasons(store, tree)
  const names = unknownNames()
  const changes = [
    ...(await renamesFrom(store, tree, names, allTeams())),
    // Without the past seasons, their folders would look renamed, and asking for each team's names would hold up the queue.
    ...(knowsSeasons ? await folderRenamesLeft(store, tree) : []),
  ]
  const removed = await removedTeams(store, tree, names)
  if (!changes.length && !removed.length) return !knowsSeasons
  // This device has only just heard of the change. The device that made it may still be renaming days and folders.
  if ([...changes.map(({ was }) => was), ...removed].some(({ isNews }) => isNews)) return true
  const list = await store.doc(teamDocPath(tree, 'equipos')).get()
  // Compared by name: a list that was merely read again, as at every start, must not put this off.
  if (namesOf(visibleTeams()) !== namesOf(teams)) return false
  // Without an answer from the server, the new names are only shown. A later look writes them.
  if (list.fromCache) showNewNames(tree, teamRenames(changes))
  // The stored teams differ from those on the screen. Reading them makes the frame call this again.
  else if (namesOf(mergedTeams(normalizeOwnTeamList(list.data()))) !== namesOf(allTeams()))
    await readTeamStore()
  else {
    for (const team of removed) await removeTeam(store, tree, team, team.gone)
    await removeGoneMesocycles(store, tree, changes.filter(hasFoldersToRemove))
    await followRenames(store, tree, changes)
  }
  return list.fromCache
}

/** Removed teams that left something behind, because the page was closed before all of it was removed. */
async function removedTeams(store: CloudStore, tree: string, names: readonly string[]) {
  const records = await Promise.all(names.map(name => teamOnceNamed(store, tree, name)))
  return records.flatMap((team, i) => {
    const gone = (['days', 'keep', 'all'] as const).find(choice => choice === team.gone)
    return gone && !allTeams().some(({ id }) => id === team.id) ? { ...team, gone, n: names[i]! } : []
  })
}

/**
 * Earlier renames of teams whose old names are now taken by others. Days and notes that couldn't be renamed offline still
 * have these names, and must get the new ones first.
 */
export function overdueRenames(
  store: CloudStore,
  tree: string,
  before: readonly NamedTeam[],
  after: readonly NamedTeam[],
): Promise<TeamChange[]> {
  const taken = after.map(({ n }) => n).filter(name => !findTeamByName(before, name))
  return renamesFrom(store, tree, taken, after)
}

/** The present names of teams by their former names, except for former names that another team has now. */
export async function presentNames(
  store: CloudStore,
  tree: string,
  names: readonly string[],
): Promise<ReadonlyMap<string, string>> {
  const unknown = [...new Set(names)].filter(name => name.trim() && !findTeamByName(allTeams(), name))
  return teamRenames(await renamesFrom(store, tree, unknown, allTeams()))
}

/**
 * The renames of the teams that last had these `names`. If such a team's new name was another team's before, that team's
 * rename is included, too, and so on.
 */
async function renamesFrom(
  store: CloudStore,
  tree: string,
  names: readonly string[],
  teams: readonly NamedTeam[],
): Promise<TeamChange[]> {
  // Earlier versions kept a day's team as it was typed: "alevin" for "Alevín".
  const typed = unknownTeams()
  const changes = new Map<string, TeamChange | undefined>()
  let next = names
  while (next.length) {
    const owners = await Promise.all(next.map(name => teamOnceNamed(store, tree, name)))
    for (const [i, n] of next.entries()) {
      const id = owners[i]?.id || (typed.includes(n) && typedTeam(teams, n)?.id)
      const is = teams.find(team => team.id === id && team.n !== n)
      changes.set(n, is && { was: { ...is, ...owners[i], id: is.id, n }, is })
    }
    next = next.flatMap(name => changes.get(name)?.is.n ?? []).filter(name => !changes.has(name))
  }
  return [...changes.values()].filter(change => !!change)
}

/** Teams whose season or mesocycles were renamed or removed, but not their folders: the page was closed too early. */
async function folderRenamesLeft(store: CloudStore, tree: string): Promise<TeamChange[]> {
  const { fd } = getFolderStore()
  const isUnknown = ({ n, t, ms }: NamedTeam, { auto, name, team, parent }: Folder) => {
    if (team !== n) return false
    if (auto === 'season') return name !== t && !archivedSeasonsOf(n).some(season => season.t === name)
    const isCurrent = auto === 'meso' && fd.tr.find(({ id }) => id === parent)?.name === t
    return isCurrent && !ms.some(mesocycle => tidy(mesocycle.n) === name)
  }
  const teams = allTeams().filter(team => fd.tr.some(folder => isUnknown(team, folder)))
  const records = await Promise.all(teams.map(({ n }) => teamOnceNamed(store, tree, n)))
  return teams
    .map((is, i) => ({ was: { ...is, ...records[i] }, is }))
    .filter(
      change =>
        change.was.id === change.is.id &&
        (folderRenames(fd.tr, [change]).length || hasFoldersToRemove(change)),
    )
}

/** Whether removed mesocycles have left folders, and no other mesocycle or team has taken the names since. */
function hasFoldersToRemove({ was, is }: TeamChange): boolean {
  const gone = was.ms.filter(cycle => cycle.gone)
  return (
    was.t === is.t &&
    gone.some(({ n }) => teamFolderInfo(was.n, is.t, n)) &&
    !gone.some(({ n }) => is.ms.some(other => sameName(other.n, n))) &&
    !allTeams().some(({ id, n }) => n === was.n && id !== is.id)
  )
}

/** Team names in days, notes, folders and past seasons that no team has now. */
function unknownNames(): string[] {
  const { eq, av } = seasonArchive.getState()
  const { fd } = getFolderStore()
  const currentNames = new Set(allTeams().map(team => team.n))
  const names = new Set([
    ...unknownTeams(),
    ...[...fd.tr, ...fd.ex].map(folder => (folder.auto && folder.team) ?? ''),
    // Past seasons needn't be renamed if only capitals differ: they are found all the same.
    ...[...eq.keys(), ...av.keys()].filter(name => !findTeamByName(allTeams(), name)),
  ])
  return [...names].filter(name => name.trim() && !currentNames.has(name))
}
