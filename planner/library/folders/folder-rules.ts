import { foldText } from '../../../common/text.ts'
import {
  type Folder,
  type FolderTree,
  findFolder,
  flattenFolders,
  folderAncestry,
  folderDescendants,
  folderFits,
  type ListKind,
  MAX_FOLDER_LEVELS,
  parentIdOf,
  putFolder,
} from '../../core/folders/folder-tree.ts'

export const FOLDER_NAME_LENGTH = 40

/** A typed name as it is stored. */
export function tidyName(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}

/** A folder's name as an option of a `Select` that shows the whole tree. */
export function indentedName(folder: Folder, depth: number): string {
  return '\u2003'.repeat(depth) + folder.name
}

/** Why a folder can't be created; empty when it can. */
export function newFolderProblem(tree: FolderTree, kind: ListKind, folder: Folder): string {
  if (!folder.name) return 'Escribe un nombre.'
  if (hasNamesake(tree, kind, folder, foldText)) return 'Ya hay una carpeta con ese nombre en este sitio.'
  if (folderAncestry(tree, kind, folder.parent ?? '').length >= MAX_FOLDER_LEVELS)
    return `No se pueden crear más de ${MAX_FOLDER_LEVELS} niveles de carpetas.`
  return ''
}

/** Why a folder can't be saved as it was edited; empty when it can. */
export function editedFolderProblem(tree: FolderTree, kind: ListKind, folder: Folder): string {
  if (!folder.name) return 'Escribe un nombre.'
  return hasNamesake(tree, kind, folder, foldText) ? 'Ya hay una carpeta con ese nombre en ese sitio.' : ''
}

/** Folders of hidden teams count too: they come back with their team. */
function hasNamesake(tree: FolderTree, kind: ListKind, folder: Folder, keyOf: (name: string) => string) {
  const parentId = parentIdOf(tree, kind, folder)
  return tree.fd[kind].some(
    other =>
      other.id !== folder.id &&
      keyOf(other.name) === keyOf(folder.name) &&
      parentIdOf(tree, kind, other) === parentId,
  )
}

/** Every folder into which all of these folders can be moved, in the order of the tree. */
export function possibleParents(tree: FolderTree, kind: ListKind, ids: readonly string[]) {
  return flattenFolders(tree, kind).filter(({ folder }) => folderFits(tree, kind, ids, folder.id))
}

/** Where these folders can be moved. Leaves out a destination in which all of them lie already. */
export function folderDestinations(tree: FolderTree, kind: ListKind, ids: readonly string[]) {
  const parents = tree.fd[kind].filter(({ id }) => ids.includes(id)).map(own => parentIdOf(tree, kind, own))
  return {
    folders: possibleParents(tree, kind, ids).filter(({ folder }) => parents.some(id => id !== folder.id)),
    topLevel: parents.some(Boolean),
  }
}

export interface FolderMove {
  readonly moved: number
  /** Folders that stayed because the destination already has one with the same name. */
  readonly repetidas: number
}

/** Moves folders into another one, as far as they fit there. An empty `destinationId` means the top level. */
export function withFoldersMoved(
  before: FolderTree,
  kind: ListKind,
  ids: readonly string[],
  destinationId: string,
): FolderMove & { readonly tree: FolderTree } {
  let tree = before
  let moved = 0
  let repetidas = 0
  for (const id of ids) {
    const folder = findFolder(tree, kind, id)
    if (!folder || folder.auto || parentIdOf(tree, kind, folder) === destinationId) continue
    if (!folderFits(tree, kind, [id], destinationId)) continue
    const movedFolder = { ...folder, parent: destinationId || undefined }
    if (hasNamesake(tree, kind, movedFolder, name => tidyName(name).toLowerCase())) repetidas++
    else {
      tree = putFolder(tree, kind, movedFolder)
      moved++
    }
  }
  return { tree, moved, repetidas }
}

/** Removes a folder; what it held goes one level up. */
export function withFolderDissolved(tree: FolderTree, kind: ListKind, id: string): FolderTree {
  const folder = findFolder(tree, kind, id)
  if (!folder) return tree
  const parent = parentIdOf(tree, kind, folder) || undefined
  const folders = tree.fd[kind]
    .filter(other => other !== folder)
    .map(other => (other.parent === id ? { ...other, parent } : other))
  return { ...tree, fd: { ...tree.fd, [kind]: folders }, fm: refiled(tree, kind, new Set([id]), parent) }
}

/** Removes a folder with all folders below it; their items are then in no folder. */
export function withoutBranch(tree: FolderTree, kind: ListKind, id: string): FolderTree {
  const gone = branchOf(tree, kind, id)
  const folders = tree.fd[kind].filter(folder => !gone.has(folder.id))
  return { ...tree, fd: { ...tree.fd, [kind]: folders }, fm: refiled(tree, kind, gone, undefined) }
}

/** The ids of a folder and of all below it. */
export function branchOf(tree: FolderTree, kind: ListKind, id: string): Set<string> {
  return new Set([id, ...folderDescendants(tree, kind, id)])
}

function refiled(tree: FolderTree, kind: ListKind, from: ReadonlySet<string>, to: string | undefined) {
  const fm = new Map(tree.fm)
  for (const [item, folderId] of tree.fm) {
    if (!item.startsWith(`${kind}:`) || !from.has(folderId)) continue
    if (to) fm.set(item, to)
    else fm.delete(item)
  }
  return fm
}

/** `folderOfItem` for a whole list: the folders are indexed once. */
export function folderFinder({ fd, fm }: FolderTree, kind: ListKind): (itemId: string) => string {
  const known = new Set(fd[kind].map(folder => folder.id))
  return itemId => {
    const folderId = fm.get(`${kind}:${itemId}`) ?? ''
    return known.has(folderId) ? folderId : ''
  }
}

/** How many items each folder holds: directly, and together with the folders below it. */
export function countItems(tree: FolderTree, kind: ListKind, items: readonly { readonly id: string }[]) {
  const folderOf = folderFinder(tree, kind)
  const direct = new Map<string, number>()
  const total = new Map<string, number>()
  for (const folderId of items.map(item => folderOf(item.id)))
    direct.set(folderId, (direct.get(folderId) ?? 0) + 1)
  for (const [folderId, count] of direct)
    for (const { id } of folderAncestry(tree, kind, folderId)) total.set(id, (total.get(id) ?? 0) + count)
  return { direct, total }
}
