import { archiveFailure, removeArchiveTeam } from '../../club/base/season-archive.ts'
import { calendarStore, getCalendarStore } from '../../core/agenda/calendar-store.ts'
import { isNoteOf } from '../../core/agenda/week-goals.ts'
import { counted, sameName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { changeFolders, folderStore, getFolderStore, trashItems } from '../../core/folders/folder-store.ts'
import { type Folder, type FolderTree, fileItems, folderOfItem } from '../../core/folders/folder-tree.ts'
import {
  deletePlace,
  getSessionStore,
  placesOfSession,
  sessionStore,
} from '../../core/sessions/session-store.ts'
import { type RecordedTeam, recordTeamNames } from '../../core/teams/team-names.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { popUpkeepNote } from '../../shell/dialogs/toast.ts'
import { mapFolders } from './folder-paths.ts'
import { type FolderRemoval, movedUp, type TeamRemoval } from './removal-choices.ts'
import type { NamedTeam, TeamChange } from './renames.ts'
import { type FolderInfo, type TeamUsage, teamFolderInfo, teamUsage } from './team-usage.ts'

/** Removes the folder of a mesocycle, or that of the season if `mesocycle` is empty. */
export async function removeTeamFolder(
  store: CloudStore,
  tree: string,
  team: string,
  season: string,
  mesocycle: string,
  choice: FolderRemoval,
  mesocycleId = '',
): Promise<void> {
  await readAnew(store, tree)
  const info = teamFolderInfo(team, season, mesocycle)
  if (!info) return
  const { name, parent, parentName, autos, normales, items } = info
  const keptText = (count: number) =>
    `: ${counted(count, 'entrenamiento se conserva', 'entrenamientos se conservan')}${parentName && ` en «${parentName}»`}`

  if (choice === 'keep' && (items.length || normales.length)) {
    if (mesocycleId) movedUp.set(mesocycleId, contentOf(getFolderStore(), info))
    await changeFolders(store, tree, folders => withContentMovedUp(folders, info))
    return popUpkeepNote(`Carpeta «${name}» quitada${keptText(items.length)}.`)
  }
  // Sessions on the calendar are kept: in the trash they would lose their days.
  const placed = items.filter(id => placesOfSession(id).length)
  const loose = items.filter(id => !placed.includes(id))
  const trashed = loose.length - (await trashItems(store, tree, 'tr', loose))
  await changeFolders(store, tree, folders =>
    withoutFolders(fileItems(folders, 'tr', placed, parent), [...autos, ...normales]),
  )
  const along = trashed ? ` con ${counted(trashed, 'entrenamiento', 'entrenamientos')} (en la papelera)` : ''
  popUpkeepNote(`Carpeta «${name}» quitada${along}${placed.length ? keptText(placed.length) : ''}.`)
}

/** Removes the folders of mesocycles that are noted as deleted (`gone`). If that fails, the next start tries again. */
export async function removeGoneMesocycles(
  store: CloudStore,
  tree: string,
  changes: readonly TeamChange[],
): Promise<void> {
  for (const { was, is } of changes) {
    const isBack = (id: string) =>
      allTeams().some(team => team.id === is.id && team.ms.some(other => other.id === id))
    const gone = was.ms.filter(cycle => cycle.gone && !isBack(cycle.id))
    if (!gone.length) continue
    try {
      for (const { id, n, gone: choice } of gone)
        await removeTeamFolder(store, tree, was.n, is.t, n, choice === 'all' ? 'all' : 'keep', id)
      // Clears `gone` in the team's record. Else the next start would remove what an offline device has filed there since.
      await recordTeamNames(store, tree, [{ ...was, ms: was.ms.map(({ id, n }) => ({ id, n })) }])
    } catch {}
  }
}

/** The sessions and plain folders that lie directly in the automatic folders. */
function contentOf(tree: FolderTree, { autos, items, parent }: FolderInfo) {
  const isIn = ({ id, parent = '' }: Folder) => autos.includes(parent) && !autos.includes(id)
  return {
    parent,
    items: items.filter(id => autos.includes(folderOfItem(tree, 'tr', id))),
    folders: tree.fd.tr.filter(isIn).map(({ id }) => id),
  }
}

function withContentMovedUp(tree: FolderTree, info: FolderInfo): FolderTree {
  const { items, folders } = contentOf(tree, info)
  return withMoved(withoutFolders(tree, info.autos), items, folders, info.parent)
}

function withMoved(
  tree: FolderTree,
  items: readonly string[],
  folders: readonly string[],
  parent: string,
): FolderTree {
  return mapFolders(fileItems(tree, 'tr', items, parent), 'tr', folder =>
    folders.includes(folder.id) ? { ...folder, parent: parent || undefined } : folder,
  )
}

/**
 * When a deleted mesocycle is restored, moves the former content of its folder back there, unless somebody has moved that
 * elsewhere since.
 */
export async function bringBackContent(
  store: CloudStore,
  tree: string,
  { n, t }: NamedTeam,
  mesocycle: NamedTeam['ms'][number],
): Promise<void> {
  const moved = movedUp.get(mesocycle.id)
  const folder = moved && teamFolderInfo(n, t, mesocycle.n)
  if (!folder) return
  movedUp.delete(mesocycle.id)
  await changeFolders(store, tree, folders => {
    const items = moved.items.filter(id => folderOfItem(folders, 'tr', id) === moved.parent)
    const isThere = ({ id, parent = '' }: Folder) => moved.folders.includes(id) && parent === moved.parent
    const ids = folders.fd.tr.filter(isThere).map(({ id }) => id)
    return withMoved(folders, items, ids, folder.id)
  })
}

/** Removes all that a removed team leaves behind. Returns why the season archive failed, or ''. */
export async function removeTeam(
  store: CloudStore,
  tree: string,
  team: RecordedTeam & { readonly n: string },
  choice: TeamRemoval,
): Promise<string> {
  const failure = removeArchiveTeam(team.n)
  // Earlier versions let "Alevin" and "Alevín" be two teams: they share their folders.
  const isShared = allTeams().some(({ n }) => n !== team.n && sameName(n, team.n))
  await removeTeamFolders(store, tree, team.n, isShared ? 'keep' : choice)
  // Once the archive is stored, too, nothing is left for the next start: clears `gone` in the team's record.
  if (!(await archiveFailure())) await recordTeamNames(store, tree, [{ ...team, gone: undefined }])
  return failure
}

/** Removes the days and the folders of a deleted team. Its exercise folders stay, as plain ones. */
async function removeTeamFolders(
  store: CloudStore,
  tree: string,
  team: string,
  choice: TeamRemoval,
): Promise<void> {
  await readAnew(store, tree)
  const usage = teamUsage(team)
  const days = getSessionStore().places.filter(place => place.team === team)
  for (const { id } of days) await deletePlace(store, tree, id)
  await removeNotes(store, tree, team)
  // A session that is still on another team's day is kept: in the trash it would lose that day.
  const free = usage.items.filter(id => !placesOfSession(id).length)
  const untrashed = choice === 'all' ? await trashItems(store, tree, 'tr', free) : 0

  await changeFolders(store, tree, folders => {
    const unlinked = mapFolders(folders, 'ex', folder =>
      folder.auto && sameName(folder.team ?? '', team) ? plain(folder) : folder,
    )
    if (choice !== 'keep') return withoutFolders(unlinked, usage.folders)
    return mapFolders(unlinked, 'tr', folder => (usage.folders.includes(folder.id) ? plain(folder) : folder))
  })
  popUpkeepNote(`Equipo «${team}» quitado: ${removalText(usage, choice, untrashed)}`)
}

/** Removes a team's notes, which another team that takes its name later would otherwise inherit. */
async function removeNotes(store: CloudStore, tree: string, team: string): Promise<void> {
  const keys = [...getCalendarStore().wk.keys()].filter(key => isNoteOf(key, team))
  await store.deleteDocs(keys.map(key => `${tree}/wk/${key}`))
  calendarStore.show(tree, ({ wk }) => ({ wk: new Map([...wk].filter(([key]) => !keys.includes(key))) }))
}

/** Reads the lists again: another device may have given some of the team's sessions and days to another team. */
async function readAnew(store: CloudStore, tree: string): Promise<void> {
  const stores = [folderStore, sessionStore, calendarStore]
  await Promise.all(stores.map(lists => lists.refresh(tree, store)))
  folderStore.assertWritable(tree)
}

function removalText(usage: TeamUsage, choice: TeamRemoval, untrashed: number): string {
  const days = counted(usage.days, 'día', 'días')
  const { length } = usage.folders
  if (choice === 'keep')
    return `${days} eliminados; ${counted(length, 'carpeta se queda', 'carpetas se quedan')} como carpetas normales.`
  const trashed = untrashed
    ? `; ${counted(untrashed, 'entrenamiento no se pudo', 'entrenamientos no se pudieron')} enviar a la papelera.`
    : ', entrenamientos a la papelera.'
  const sessions = choice === 'all' ? trashed : '; los entrenamientos quedan sueltos.'
  return `${days} y ${counted(length, 'carpeta', 'carpetas')} eliminados${sessions}`
}

export function withoutFolders(tree: FolderTree, ids: readonly string[]): FolderTree {
  return mapFolders(tree, 'tr', folder => (ids.includes(folder.id) ? undefined : folder))
}

function plain({ auto, team, ...folder }: Folder): Folder {
  return folder
}
