import { svg } from '../../../common/markup.ts'
import { openBoard } from '../../editor/commands/open-board.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty, saveDraft } from '../../model/draft.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { copyBoard, copyExercises, duplicateOf } from './copy-board.ts'
import { boardFolderName, canMoveFolder, findFolder, saveBoardFolders } from './folders.ts'
import { boardPhases } from './phases.ts'
import { withUnsavedChanges } from './save-board.ts'
import { storeBoards } from './store-boards.ts'

/** What coaches do with the boards of their library. If something can't be stored, a message says so. */

export async function duplicateBoards(boards: readonly Board[]): Promise<boolean> {
  return storeBoards(boards.map(duplicateOf))
}

export async function makeTemplate(board: Board, title: string): Promise<boolean> {
  return storeBoards([{ ...copyBoard(board, { folder: null }), title, tpl: true }])
}

/** Opens a copy of a template, which isn't stored until the coach saves it. */
export function newBoardFromTemplate(template: Board, folder: string | null = null): void {
  openBoard(copyBoard(template, { sinMiniatura: true, folder }))
  markDirty()
  void saveDraft()
  bumpRev()
  showToast(`Nueva pizarra desde «${template.title}»: cambia el título y guárdala`)
  focusTitle()
}

/** Selects the title, ready to be typed over. */
export function focusTitle(): void {
  // Only after the library has closed, which gives the focus back to the button that had opened it.
  setTimeout(() => {
    const title = document.getElementById('title') as HTMLInputElement | null
    title?.focus()
    title?.select()
  }, 50)
}

/** Asks, then deletes a board or template, or all phases of the board's exercise. Returns whether anything was deleted. */
export async function deleteFromLibrary(board: Board): Promise<boolean> {
  const phases = boardPhases(board)
  const answer =
    phases.length > 1 && !board.tpl ? await askWhichPhases(board, phases.length) : await askOne(board)
  if (!answer) return false
  await deleteBoards(answer === 'todo' ? phases : [board])
  if (answer === 'todo') showToast('Ejercicio borrado')
  else showToast(board.tpl ? 'Plantilla borrada' : 'Pizarra borrada')
  return true
}

/** Takes boards out of the library; the open one stays on the stage, to be saved again or not. */
export async function deleteBoards(boards: readonly Board[]): Promise<void> {
  for (const { id } of boards) session.saved.delete(id)
  if (boards.some(({ id }) => id === boardContext.board?.id)) {
    // The draft is now the only copy of the open board.
    markDirty()
    void saveDraft()
    bumpRev()
  }
  await Promise.all(boards.map(({ id }) => boardStore.del(id)))
}

/** Moves boards and folders into the folder `target`, or to the root (null). Returns how many were moved. */
export async function moveLibraryItems(
  boardIds: readonly string[],
  folderIds: readonly string[],
  target: string | null,
): Promise<number> {
  const boards = boardIds.flatMap(id => session.saved.get(id) ?? [])
  for (const board of boards) {
    board.folder = target
    if (boardContext.board?.id !== board.id) continue
    boardContext.board.folder = target
    // The next start opens the draft. With the old folder in it, saving the board would move it back there.
    void saveDraft()
  }
  const folders = folderIds.flatMap(id => findFolder(id) ?? [])
  const moving = folders.filter(({ id }) => canMoveFolder(id, target))
  for (const folder of moving) {
    if (target) folder.parent = target
    else delete folder.parent
  }
  const areFoldersStored = !folders.length || (await saveBoardFolders())

  const moved = boards.length + moving.length
  const stored = (await storeBoards(boards)) && areFoldersStored
  if (!moved && folders.length) showToast('Una carpeta no se puede mover dentro de sí misma')
  else if (moved && stored) {
    const parts = [
      oneOrMany(boards.length, 'Pizarra movida', 'pizarras movidas'),
      oneOrMany(moving.length, 'Carpeta movida', 'carpetas movidas'),
    ]
    showToast(`${parts.filter(Boolean).join(' y ')} a «${targetName(target)}»`)
  }
  return moved
}

/** Copies boards into the folder `target`, or to the root (null). */
export async function copyBoardsToFolder(boardIds: readonly string[], target: string | null): Promise<void> {
  const boards = await withUnsavedChanges(boardIds.flatMap(id => session.saved.get(id) ?? []))
  const copies = copyExercises(boards, { folder: target })
  if (!copies.length || !(await storeBoards(copies))) return
  showToast(`${oneOrMany(boardIds.length, 'Pizarra copiada', 'pizarras copiadas')} a «${targetName(target)}»`)
}

async function askOne({ title, tpl }: Board): Promise<'una' | null | undefined> {
  return confirmBox(svg`¿Borrar ${tpl && 'la plantilla '}«${title}»? No se puede deshacer.`, [
    { t: 'Cancelar', v: null, cls: 'ghost' },
    { t: 'Borrar', v: 'una', cls: 'primary' },
  ])
}

async function askWhichPhases({ title }: Board, count: number): Promise<'una' | 'todo' | null | undefined> {
  return confirmBox(svg`«${title}» tiene ${count} fases.<small>No se puede deshacer.</small>`, [
    { t: 'Cancelar', v: null, cls: 'ghost' },
    { t: 'Solo esta fase', v: 'una' },
    { t: 'Todo el ejercicio', v: 'todo', cls: 'primary' },
  ])
}

function targetName(target: string | null): string {
  return target === null ? 'Inicio' : boardFolderName(target)
}

function oneOrMany(count: number, one: string, many: string): string {
  return count === 1 ? one : count ? `${count} ${many}` : ''
}
