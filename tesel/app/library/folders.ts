import { isHexColour } from '../../../common/text.ts'
import { session } from '../../model/session.ts'
import type { Board, BoardFolder } from '../../model/types.ts'
import { isValidId } from './import-board.ts'
import { storeValue } from './store-boards.ts'

/**
 * The tree of the library's folders. A folder whose parent is gone lies at the root. Restoring two backups can leave
 * folders that contain each other: these can't be reached from the root, and must not cause endless loops here.
 */

export const examplesFolderId = 'ejemplos'

export function findFolder(id: string | null | undefined): BoardFolder | undefined {
  return session.folders.find(folder => folder.id === id)
}

export function folderParent({ id, parent }: BoardFolder): string | null {
  return parent && parent !== id && findFolder(parent) ? parent : null
}

/** The folders directly in another one, or at the root (null), in their order. */
export function boardChildFolders(id: string | null): BoardFolder[] {
  return session.folders.filter(folder => folderParent(folder) === id)
}

/** The ids of all folders below one, each before its own children. */
export function boardDescendantFolders(id: string): string[] {
  return [...subtree(id)].slice(1)
}

/** From the root down to the folder itself. */
export function boardFolderPath(id: string | null): BoardFolder[] {
  const path = new Set<BoardFolder>()
  let folder = findFolder(id)
  while (folder && !path.has(folder)) {
    path.add(folder)
    folder = findFolder(folderParent(folder))
  }
  return [...path].reverse()
}

/** Counts the boards in a folder and everywhere below it, or in the whole library if `id` is null. Templates don't count. */
export function folderBoardCount(id: string | null): number {
  const folders = id === null ? null : subtree(id)
  let count = 0
  for (const { tpl, folder } of session.saved.values())
    if (!tpl && (!folders || folders.has(folder!))) count++
  return count
}

export function canMoveFolder(id: string, target: string | null): boolean {
  return target === null || !subtree(id).has(target)
}

export function boardFolderName(id: string | null | undefined): string {
  return findFolder(id)?.name ?? 'Sin carpeta'
}

/** The folder in which a board is listed: the root (null) if its own folder has been deleted. */
export function boardFolder({ folder }: Board): string | null {
  return findFolder(folder)?.id ?? null
}

/** The folders in a list from outside: the device's storage, or a backup file. */
export function validFolders(list: unknown): BoardFolder[] {
  if (!Array.isArray(list)) return []
  return list.flatMap((entry: unknown) => {
    const { id, name, created, color, parent } = Object(entry) as Record<string, unknown>
    if (!isValidId(id)) return []
    return {
      id,
      name: name ? String(name) : 'Carpeta',
      created: Number.isFinite(created) && created ? (created as number) : Date.now(),
      ...(isHexColour(color) && { color }),
      ...(isValidId(parent) && { parent }),
    }
  })
}

/** Stores the folders. Returns whether that worked; if not, tells the coach. */
export function saveBoardFolders(): Promise<boolean> {
  return storeValue('folders', session.folders)
}

/** The folder and all below it. */
function subtree(id: string, found = new Set<string>()): Set<string> {
  if (found.has(id)) return found
  found.add(id)
  for (const child of boardChildFolders(id)) subtree(child.id, found)
  return found
}
