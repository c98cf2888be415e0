import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type CardSelection,
  changeFolders,
  clearSelection,
  getFolderStore,
  moveItemsToFolder,
  showFolderNote,
} from '../../core/folders/folder-store.ts'
import { findFolder, type ListKind } from '../../core/folders/folder-tree.ts'
import { moveSessions } from '../filing/session-copies.ts'
import { withFoldersMoved } from './folder-rules.ts'
import { folderMoveMessage, itemMoveMessage } from './folder-texts.ts'

/**
 * Ends the selection and moves selected or dragged cards into a folder, or to the top level if `destinationId` is empty.
 * The status line then says how it went.
 */
export async function dropInFolder(
  store: CloudStore,
  tree: string,
  { w: kind, f: areFolders }: Pick<CardSelection, 'w' | 'f'>,
  ids: readonly string[],
  destinationId: string,
): Promise<void> {
  clearSelection()
  const moving = (areFolders ? moveFolders : moveItems)(store, tree, kind, ids, destinationId)
  showFolderNote(await moving.catch(() => 'No se pudo mover.'))
}

async function moveFolders(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  ids: readonly string[],
  destinationId: string,
): Promise<string> {
  const move = withFoldersMoved(getFolderStore(), kind, ids, destinationId)
  if (move.moved)
    await changeFolders(store, tree, folders => withFoldersMoved(folders, kind, ids, destinationId).tree)
  return folderMoveMessage(move, findFolder(getFolderStore(), kind, destinationId))
}

async function moveItems(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  ids: readonly string[],
  destinationId: string,
): Promise<string> {
  if (kind === 'ex')
    return itemMoveMessage(ids.length, await moveItemsToFolder(store, tree, kind, ids, destinationId))
  const { fo, cab } = await moveSessions(store, tree, ids, destinationId)
  return itemMoveMessage(ids.length, fo, cab)
}
