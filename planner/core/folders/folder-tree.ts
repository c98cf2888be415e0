import { isHexColour } from '../../../common/text.ts'
import { newId } from '../base/ids.ts'
import { isRecord, listOf, recordOf, type StoredRecord, textOf, withoutEmpty } from '../base/stored.ts'
import { teamNameKey } from '../time/seasons.ts'

/** Sessions ("tr") and exercises ("ex") have a folder tree each. */
export type ListKind = 'tr' | 'ex'

export interface Folder {
  readonly id: string
  readonly name: string
  /** The id of the folder above. If that is absent or was deleted, this folder is at the top level. */
  readonly parent?: string
  /** One of `folderColors`. Without it, the folder has its team's colour, or the app's accent. */
  readonly col?: string
  /** Set for automatic folders, which are made and renamed with the teams, their seasons and mesocycles. */
  readonly auto?: 'team' | 'season' | 'meso'
  /** The team's name, if `auto` is set. */
  readonly team?: string
}

/** Never changed in place: functions that change it return a new tree. */
export interface FolderTree {
  /** Folders with the same parent are shown in the order of these lists. */
  readonly fd: Readonly<Record<ListKind, readonly Folder[]>>
  /** The folder of each filed item, by "tr:" or "ex:" and the item's id. */
  readonly fm: ReadonlyMap<string, string>
  /** The `teamNameKey` of each team that is switched off. Its folders don't show among the sessions. */
  readonly hidden?: ReadonlySet<string>
}

export const MAX_FOLDER_LEVELS = 5

export const folderColors = [
  '#E8601C',
  '#C62828',
  '#AD1457',
  '#6A1B9A',
  '#1565C0',
  '#00838F',
  '#2E7D32',
  '#F9A825',
  '#455A64',
] as const

export const emptyFolderTree: FolderTree = { fd: { tr: [], ex: [] }, fm: new Map() }

export function newFolderId(): string {
  return newId('f')
}

export function findFolder(tree: FolderTree, kind: ListKind, id: string | undefined): Folder | undefined {
  return tree.fd[kind].find(folder => folder.id === id)
}

/** Empty at the top level. */
export function parentIdOf(tree: FolderTree, kind: ListKind, folder: Folder): string {
  return findFolder(tree, kind, folder.parent)?.id ?? ''
}

/** The folders directly in `parentId` or, if that is empty, at the top level. Folders of hidden teams are left out. */
export function subfolders(tree: FolderTree, kind: ListKind, parentId: string): Folder[] {
  const ids = new Set(tree.fd[kind].map(folder => folder.id))
  const isShown = (folder: Folder) => kind === 'ex' || !isHiddenTeamFolder(tree, folder)
  return tree.fd[kind].filter(
    folder => (ids.has(folder.parent ?? '') ? folder.parent : '') === parentId && isShown(folder),
  )
}

/** The folders from the top down to this one. */
export function folderAncestry(tree: FolderTree, kind: ListKind, id: string): Folder[] {
  const path: Folder[] = []
  for (let folder = findFolder(tree, kind, id); folder; folder = findFolder(tree, kind, folder.parent))
    path.unshift(folder)
  return path
}

/** Ids of every folder below this one. */
export function folderDescendants(tree: FolderTree, kind: ListKind, id: string): string[] {
  return foldersBelow(tree, kind, id, 0).map(({ folder }) => folder.id)
}

/** All folders that show, as one list: each is followed by the folders in it. Those at the top level have depth 0. */
export function flattenFolders(tree: FolderTree, kind: ListKind): { folder: Folder; depth: number }[] {
  return foldersBelow(tree, kind, '', 0)
}

function foldersBelow(tree: FolderTree, kind: ListKind, parentId: string, depth: number) {
  return subfolders(tree, kind, parentId).flatMap((folder): { folder: Folder; depth: number }[] => [
    { folder, depth },
    ...foldersBelow(tree, kind, folder.id, depth + 1),
  ])
}

/** 1 for a folder without folders. */
function folderHeight(tree: FolderTree, kind: ListKind, id: string): number {
  return 1 + Math.max(0, ...subfolders(tree, kind, id).map(folder => folderHeight(tree, kind, folder.id)))
}

/** Empty when the item is in no folder, or in one that was deleted. */
export function folderOfItem(tree: FolderTree, kind: ListKind, itemId: string): string {
  return findFolder(tree, kind, tree.fm.get(itemKey(kind, itemId)))?.id ?? ''
}

/** Files items in a folder. If `folderId` is empty, or the folder was deleted, they are in none afterwards. */
export function fileItems(
  tree: FolderTree,
  kind: ListKind,
  itemIds: readonly string[],
  folderId: string,
): FolderTree {
  const fm = new Map(tree.fm)
  const folder = findFolder(tree, kind, folderId)
  for (const id of itemIds) {
    if (folder) fm.set(itemKey(kind, id), folder.id)
    else fm.delete(itemKey(kind, id))
  }
  return { ...tree, fm }
}

/** Adds a folder at the end, or puts it in the place of the one with its id. */
export function putFolder(tree: FolderTree, kind: ListKind, folder: Folder): FolderTree {
  const folders = tree.fd[kind]
  const next = findFolder(tree, kind, folder.id)
    ? folders.map(other => (other.id === folder.id ? folder : other))
    : [...folders, folder]
  return { ...tree, fd: { ...tree.fd, [kind]: next } }
}

/** Moves a folder among its siblings: before another one, or behind the last. */
export function placeFolder(tree: FolderTree, kind: ListKind, id: string, beforeId?: string): FolderTree {
  const folder = findFolder(tree, kind, id)
  if (!folder) return tree
  const others = tree.fd[kind].filter(other => other !== folder)
  const parentId = parentIdOf(tree, kind, folder)
  const before = others.findIndex(other => other.id === beforeId)
  const afterSiblings = others.findLastIndex(other => parentIdOf(tree, kind, other) === parentId) + 1
  return {
    ...tree,
    fd: { ...tree.fd, [kind]: others.toSpliced(before < 0 ? afterSiblings : before, 0, folder) },
  }
}

/** Whether folders may go into `destinationId` (empty: the top level) without a circle or too many levels. */
export function folderFits(
  tree: FolderTree,
  kind: ListKind,
  ids: readonly string[],
  destinationId: string,
): boolean {
  const path = folderAncestry(tree, kind, destinationId)
  return ids.every(
    id =>
      !path.some(folder => folder.id === id) &&
      path.length + folderHeight(tree, kind, id) <= MAX_FOLDER_LEVELS,
  )
}

export function isHiddenTeamFolder({ hidden }: FolderTree, folder: Folder): boolean {
  return folder.auto === 'team' && !!hidden?.has(teamNameKey(folder.team || folder.name))
}

/** Whether a session folder is that of a hidden team, or lies below it. */
export function isHiddenFolder(tree: FolderTree, id: string): boolean {
  return folderAncestry(tree, 'tr', id).some(folder => isHiddenTeamFolder(tree, folder))
}

/** Moves folders that lie in each other, as two devices can leave them, to the top level, where they show again. */
export function untangled(tree: FolderTree): FolderTree {
  return { ...tree, fd: { tr: withoutCircles(tree.fd.tr), ex: withoutCircles(tree.fd.ex) } }
}

function withoutCircles(folders: readonly Folder[]): readonly Folder[] {
  const parents = new Map(folders.map(folder => [folder.id, folder.parent]))
  const isInCircle = (id: string) => {
    const seen = new Set<string>()
    for (let parent = parents.get(id); parent && !seen.has(parent); parent = parents.get(parent)) {
      if (parent === id) return true
      seen.add(parent)
    }
    return false
  }
  if (!folders.some(folder => isInCircle(folder.id))) return folders
  return folders.map(folder => (isInCircle(folder.id) ? { ...folder, parent: undefined } : folder))
}

/** The tree as the document `opts/lists` holds it, beside other lists. */
export function storeFolderTree({ fd, fm }: FolderTree): { fold: FolderTree['fd']; fmap: StoredRecord } {
  return { fold: fd, fmap: Object.fromEntries(fm) }
}

export function readFolderTree(lists: unknown): FolderTree {
  const { fold, fmap } = recordOf(lists)
  const { tr, ex } = recordOf(fold)
  const entries = Object.entries(recordOf(fmap)).filter(
    (entry): entry is [string, string] => typeof entry[1] === 'string',
  )
  return untangled({ fd: { tr: foldersOf(tr), ex: foldersOf(ex) }, fm: new Map(entries) })
}

export function autoLevelOf(stored: unknown): Folder['auto'] {
  return (['team', 'season', 'meso'] as const).find(level => level === stored)
}

/**
 * If two folders have the same id, only the first is kept. Else one could lie inside the other: `untangled` may miss such a
 * circle, and walking the tree would never end.
 */
function foldersOf(stored: unknown): Folder[] {
  return listOf(stored)
    .filter(isRecord)
    .map(
      ({ id, name, parent, col, auto, team }): Folder => ({
        id: textOf(id),
        name: textOf(name),
        ...withoutEmpty({
          parent: textOf(parent),
          col: isHexColour(col) ? col : '',
          auto: autoLevelOf(auto),
          team: textOf(team),
        }),
      }),
    )
    .filter(({ id }, i, all) => id && all.findIndex(other => other.id === id) === i)
}

function itemKey(kind: ListKind, itemId: string): string {
  return `${kind}:${itemId}`
}
