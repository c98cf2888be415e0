import { removeArchiveTeam, renameArchiveTeam } from '../../club/base/season-archive.ts'
import { calendarStore, getCalendarStore } from '../../core/agenda/calendar-store.ts'
import { goalKey, loadWeekGoals, saveWeekGoal } from '../../core/agenda/week-goals.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'
import { changeFolders, folderStore, getFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, type FolderTree, findFolder } from '../../core/folders/folder-tree.ts'
import { getSessionStore, savePlace, sessionStore } from '../../core/sessions/session-store.ts'
import { teamDocPath } from '../../core/teams/team-docs.ts'
import { teamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { isIsoDate } from '../../core/time/dates.ts'
import { popReport } from '../../shell/dialogs/toast.ts'
import { knowPastSeasons } from './chains.ts'
import { ensureChains } from './ensure-folders.ts'
import { mapFolders } from './folder-paths.ts'
import { reconcileTeamPlacements } from './placements.ts'
import { autoFolderKeys, folderKey, pendingTeamRemovals } from './removal-choices.ts'
import { removeTeamFolder, removeTeamFolders, withoutFolders } from './remove-folders.ts'
import {
  folderRenames,
  inFreeOrder,
  matchTeams,
  type NamedTeam,
  type TeamChange,
  teamRenames,
} from './renames.ts'

/** Gives every team the folders of its current season, and drops empty automatic folders that lost their parent. */
export async function syncTeamFolders(
  store: CloudStore,
  tree: string,
  teams: readonly NamedTeam[],
): Promise<void> {
  if (orphansOf(getFolderStore()).length)
    await changeFolders(store, tree, folders => withoutFolders(folders, orphansOf(folders)))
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

/** Has folders, days, notes and the season archive follow a change of the visible teams. */
export async function applyClubTeamChanges(
  store: CloudStore,
  tree: string,
  before: readonly NamedTeam[],
  after: readonly NamedTeam[],
): Promise<void> {
  await knowPastSeasons(store, tree)
  folderStore.assertWritable(tree)
  const changes = matchTeams(before, after)
  const renames = teamRenames(changes)
  // Archive and notes return a sentence when they fail; it is told once everything else is done.
  // Removals come first: a rename of the same save may take a name that they set free.
  const failures = await removeGoneTeams(store, tree, before, after)
  await removeGoneMesocycles(store, tree, changes)
  folderStore.assertWritable(tree)
  failures.push(...inFreeOrder(renames).map(([from, to]) => renameArchiveTeam(from, to)))
  await renameFolders(store, tree, changes)
  await renamePlaces(store, tree, renames)
  failures.push(await copyNotes(store, tree, renames))
  await syncTeamFolders(store, tree, after)
  // Filing by the names of a later change would make anew the folders which that change is about to rename.
  if (namesOf(after) === namesOf(visibleTeams())) await reconcileTeamPlacements(store, tree)

  const failure = failures.find(Boolean)
  if (failure) throw new Error(failure)
}

function namesOf(teams: readonly NamedTeam[]): string {
  return JSON.stringify(teams.map(({ n, t, ms }) => [n, t, ms.map(mesocycle => mesocycle.n)]))
}

async function renameFolders(store: CloudStore, tree: string, changes: readonly TeamChange[]): Promise<void> {
  const { fd } = getFolderStore()
  const names = new Map([...folderRenames(fd.tr, changes), ...folderRenames(fd.ex, changes)])
  if (!names.size) return
  const renamed = (folder: Folder) => ({ ...folder, ...names.get(folder.id) })
  await changeFolders(store, tree, folders => mapFolders(mapFolders(folders, 'tr', renamed), 'ex', renamed))
  popReport('Carpetas de equipo actualizadas con los cambios de Club')
}

async function renamePlaces(store: CloudStore, tree: string, renames: ReadonlyMap<string, string>) {
  sessionStore.assertWritable(tree)
  for (const place of getSessionStore().places) {
    const team = renames.get(place.team)
    if (team) await savePlace(store, tree, { ...place, team })
  }
}

/** What stands before a team's name in the key of a week's goal, a month's goal and a day's note. */
const NOTE_KINDS = ['', 'om|', 'dn|']

/** Notes and goals are kept by the team's name. Those that the new name has already are left alone. */
async function copyNotes(store: CloudStore, tree: string, renames: ReadonlyMap<string, string>) {
  if (!renames.size) return ''
  await loadWeekGoals(store, tree)
  if (!getCalendarStore().loaded) return OFFLINE_NO_DATA_MSG
  calendarStore.assertWritable(tree)
  const { wk } = getCalendarStore()
  for (const [key, text] of wk) {
    const date = key.slice(key.lastIndexOf('|') + 1)
    for (const [from, to] of renames) {
      const kind = NOTE_KINDS.find(kind => key === goalKey(kind + from, date))
      if (kind === undefined || !text || !isIsoDate(date)) continue
      const copy = goalKey(kind + to, date)
      if (!wk.has(copy)) await saveWeekGoal(store, tree, copy, text)
    }
  }
  return ''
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
    // Another team that is renamed to the owner's name doesn't inherit its days.
    const stays = ({ id, n }: NamedTeam) =>
      owner && before.some(team => team.id === id) ? id === owner.id : n === name
    if (after.some(stays)) continue
    pendingTeamRemovals.delete(name)
    if ((await savedTeams(store, tree)).some(stays)) continue
    failures.push(removeArchiveTeam(name))
    await removeTeamFolders(store, tree, name, choice)
  }
  return failures
}

async function removeGoneMesocycles(store: CloudStore, tree: string, changes: readonly TeamChange[]) {
  for (const { was, is } of changes) {
    if (!is.t || is.t !== was.t) continue
    for (const { id, n } of was.ms) {
      const isIn = (team: NamedTeam) => team.id === is.id && team.ms.some(other => other.id === id)
      if (!id || !n.trim() || isIn(is)) continue
      const key = folderKey(is.n, is.t, n)
      const choice = autoFolderKeys.get(key) ?? 'keep'
      autoFolderKeys.delete(key)
      if ((await savedTeams(store, tree)).some(isIn)) continue
      await removeTeamFolder(store, tree, was.n, is.t, n, choice).catch(() => {})
    }
  }
}

/** A change is reported before it is written, and taken back when the write fails: nothing is removed before that. */
async function savedTeams(store: CloudStore, tree: string): Promise<readonly NamedTeam[]> {
  await updateDoc(store, teamDocPath(tree, 'equipos'), () => undefined).catch(() => {})
  teamStore.assertWritable(tree)
  return visibleTeams()
}
