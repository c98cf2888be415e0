import { sameName } from '../../core/base/text.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, findFolder, folderDescendants } from '../../core/folders/folder-tree.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { folderOfSession } from './chains.ts'
import { tidy } from './ensure-folders.ts'

/** What would be removed with a team, a season or a mesocycle. The club's pages show it when they ask for confirmation. */

export interface TeamUsage {
  /** The team's folder and all below it. */
  readonly folders: string[]
  /** The live sessions in them. */
  readonly items: string[]
  /** The team's sessions on the calendar, counted once for each of their days. */
  readonly days: number
}

export function teamUsage(team: string): TeamUsage {
  const folders = [...new Set(teamFolders(team).flatMap(subtreeOf))]
  const days = getSessionStore().places.filter(place => place.team === team).length
  return { folders, items: sessionsIn(folders), days }
}

export interface FolderInfo {
  readonly id: string
  readonly name: string
  readonly parent: string
  readonly parentName: string
  /** The automatic folders from this one down, and the plain ones. */
  readonly autos: string[]
  readonly normales: string[]
  /** The live sessions in any of them. */
  readonly items: string[]
}

/** The folder of a mesocycle, or that of the season if `mesocycle` is empty. */
export function teamFolderInfo(team: string, season: string, mesocycle = ''): FolderInfo | undefined {
  const tree = getFolderStore()
  const child = (parent: Folder | undefined, auto: Folder['auto'], name: string) =>
    parent &&
    tree.fd.tr.find(
      folder => folder.parent === parent.id && folder.auto === auto && sameName(folder.name, tidy(name)),
    )
  const seasonFolder = child(teamFolders(team)[0], 'season', season)
  const folder = mesocycle ? child(seasonFolder, 'meso', mesocycle) : seasonFolder
  if (!folder) return undefined

  const parent = findFolder(tree, 'tr', folder.parent)
  const subtree = subtreeOf(folder)
  const isAutomatic = (id: string) => !!findFolder(tree, 'tr', id)?.auto
  return {
    id: folder.id,
    name: folder.name,
    parent: parent?.id ?? '',
    parentName: parent?.name ?? '',
    autos: subtree.filter(isAutomatic),
    normales: subtree.filter(id => !isAutomatic(id)),
    items: sessionsIn(subtree),
  }
}

function teamFolders(team: string): Folder[] {
  return getFolderStore().fd.tr.filter(
    folder => folder.auto === 'team' && (folder.team === team || sameName(folder.name, team)),
  )
}

function subtreeOf({ id }: Folder): string[] {
  return [id, ...folderDescendants(getFolderStore(), 'tr', id)]
}

function sessionsIn(folderIds: readonly string[]): string[] {
  const folders = new Set(folderIds)
  return getSessionStore()
    .saved.map(session => session.id)
    .filter(id => folders.has(folderOfSession(id)))
}
