import { foldText } from '../../../common/text.ts'
import { newId } from '../../core/base/ids.ts'
import { withoutEmpty } from '../../core/base/stored.ts'
import { sameName } from '../../core/base/text.ts'
import {
  type Folder,
  type FolderTree,
  folderAncestry,
  type ListKind,
  parentIdOf,
  putFolder,
} from '../../core/folders/folder-tree.ts'

/** The names of folders, from the top down, with the other fields that a folder gets if it has yet to be created. */
export type FolderPath = readonly PathStep[]

type PathStep = Omit<Folder, 'id' | 'parent'>

/** The folder of that name in the parent (empty: at the top level), preferring one with the same `auto` level. */
function childNamed(
  tree: FolderTree,
  kind: ListKind,
  parentId: string,
  { name, auto }: PathStep,
): Folder | undefined {
  const named = tree.fd[kind].filter(
    folder => sameName(folder.name, name) && parentIdOf(tree, kind, folder) === parentId,
  )
  return named.find(folder => folder.auto === auto) ?? named[0]
}

/** Equal for paths that lead to the same folder. */
export function pathKey(path: FolderPath): string {
  return JSON.stringify(path.map(step => foldText(step.name)))
}

/**
 * Makes a function that finds a path in a folder tree and adds the folders that are missing; if none is, it returns the same
 * tree. Changes of folders run on the shown tree and again on the stored one: use one maker for both, as it gives a new
 * folder the same id both times. `reuse` may change a folder that is found.
 */
export function pathMaker(kind: ListKind, reuse = (found: Folder, _step: PathStep) => found) {
  const ids = new Map<string, string>()
  const idOf = (path: FolderPath) => {
    const key = pathKey(path)
    // The long random part keeps the ids apart: a whole club's folders are made within a millisecond.
    if (!ids.has(key)) ids.set(key, newId('f', 7))
    return ids.get(key)!
  }

  return (start: FolderTree, path: FolderPath): { tree: FolderTree; id: string } => {
    let tree = start
    let id = ''
    path.forEach((step, level) => {
      const found = childNamed(tree, kind, id, step)
      const { name, col, auto, team } = step
      const folder = found
        ? reuse(found, step)
        : { id: idOf(path.slice(0, level + 1)), name, ...withoutEmpty({ parent: id, col, auto, team }) }
      if (folder !== found) tree = putFolder(tree, kind, folder)
      id = folder.id
    })
    return { tree, id }
  }
}

/**
 * Joins automatic folders that have the same name and parent, with all that is in them: two devices may have created one
 * each. A tree without such twins is returned as it is.
 */
export function withoutTwins(tree: FolderTree): FolderTree {
  return withoutTwinsOf(withoutTwinsOf(tree, 'tr'), 'ex')
}

function withoutTwinsOf(tree: FolderTree, kind: ListKind): FolderTree {
  const first = new Map<string, string>()
  for (const { id, name, auto, parent = '' } of tree.fd[kind]) {
    const key = JSON.stringify([parent, auto, foldText(name)])
    const twin = first.get(key)
    // Plain folders are joined only inside an automatic one: each of its former twins may have had one of that name.
    if (twin && (auto || folderAncestry(tree, kind, parent).some(folder => folder.auto)))
      return withoutTwinsOf(joined(tree, kind, id, twin), kind)
    if (!twin) first.set(key, id)
  }
  return tree
}

function joined(tree: FolderTree, kind: ListKind, from: string, into: string): FolderTree {
  const folders = tree.fd[kind].filter(folder => folder.id !== from)
  const fd = folders.map(folder => (folder.parent === from ? { ...folder, parent: into } : folder))
  const fm = new Map([...tree.fm].map(([item, folder]) => [item, folder === from ? into : folder]))
  return { ...tree, fd: { ...tree.fd, [kind]: fd }, fm }
}

/** Maps the folders of one kind. If `change` returns nothing, the folder is removed, and its items are in no folder. */
export function mapFolders(
  tree: FolderTree,
  kind: ListKind,
  change: (folder: Folder) => Folder | undefined,
): FolderTree {
  const folders = tree.fd[kind].flatMap(folder => change(folder) ?? [])
  const removed = new Set(tree.fd[kind].map(folder => folder.id))
  for (const { id } of folders) removed.delete(id)
  const fm = new Map([...tree.fm].filter(([, folderId]) => !removed.has(folderId)))
  return { ...tree, fd: { ...tree.fd, [kind]: folders }, fm }
}
