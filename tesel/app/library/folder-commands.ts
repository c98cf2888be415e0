import { svg } from '../../../common/markup.ts'
import { confirmBox, folderBox } from '../../editor/dialogs/boxes.ts'
import { makeId } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import type { BoardFolder } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { deleteBoards } from './board-commands.ts'
import { counted } from './counted.ts'
import { boardDescendantFolders, saveBoardFolders } from './folders.ts'

/** Asks for a name and colour and makes the folder, inside another one or at the root (null). */
export async function createBoardFolder(parent: string | null): Promise<BoardFolder | undefined> {
  const answer = await folderBox(null)
  if (!answer || 'del' in answer) return
  const folder: BoardFolder = { id: `f${makeId()}`, name: answer.name, created: Date.now() }
  if (answer.color) folder.color = answer.color
  if (parent) folder.parent = parent
  session.folders.push(folder)
  bumpRev()
  if (await saveBoardFolders()) showToast('Carpeta creada')
  return folder
}

/** Lets the coach rename, recolour or delete a folder. Returns whether it was deleted. */
export async function editBoardFolder(folder: BoardFolder): Promise<boolean> {
  const answer = await folderBox(folder)
  if (!answer) return false
  if ('del' in answer) return deleteBoardFolder(folder)
  folder.name = answer.name
  if (answer.color) folder.color = answer.color
  else delete folder.color
  await saveBoardFolders()
  return false
}

/** Deletes a folder with everything in it, after asking. Returns whether it did. */
export async function deleteBoardFolder(folder: BoardFolder): Promise<boolean> {
  const folders = new Set([folder.id, ...boardDescendantFolders(folder.id)])
  const boards = [...session.saved.values()].filter(board => folders.has(board.folder ?? ''))
  const count = boards.filter(({ tpl }) => !tpl).length
  const sure = await confirmBox(
    svg`¿Eliminar la carpeta «${folder.name}»? Se borrarán ${counted(folders.size, 'carpeta')} (ella y sus subcarpetas) y ${counted(count, 'pizarra')}. No se puede deshacer.`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Eliminar todo', v: true, cls: 'primary' },
    ],
  )
  if (!sure) return false
  await deleteBoards(boards)
  session.folders = session.folders.filter(({ id }) => !folders.has(id))
  if (await saveBoardFolders()) showToast('Carpeta y pizarras borradas')
  return true
}
