import { svg } from '../../../common/markup.ts'
import { confirmBox, inputBox } from '../../editor/dialogs/boxes.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { openExportDialog } from '../export/open-export.tsx'
import { oneAtATime } from '../one-at-a-time.ts'
import { exportBackup } from './backup.ts'
import { deleteBoards, duplicateBoards } from './board-commands.ts'
import { saveTemplates } from './card-actions.ts'
import { counted } from './counted.ts'
import { boardDescendantFolders, saveBoardFolders } from './folders.ts'
import { expandToExercises, moveOrCopyItems } from './move-items.ts'
import { clearMarks, type Panel, showFolder, shownFolder, stopSelecting } from './panel.ts'
import { withUnsavedChanges } from './save-board.ts'

/** Actions for all boards and folders that are marked in the library. */

export const duplicateMarked = oneAtATime(async (panel: Panel) => {
  const boards = await withUnsavedChanges(markedBoards(panel))
  if (!boards.length) return sayFoldersAreEmpty(panel)
  if (await duplicateBoards(boards))
    showToast(`${counted(boards.length, 'pizarra')} ${boards.length === 1 ? 'duplicada' : 'duplicadas'}`)
  clearMarks(panel)
  bumpRev()
})

export async function exportMarked(panel: Panel): Promise<void> {
  const boards = await withUnsavedChanges(markedBoards(panel))
  if (boards.length) openExportDialog(boards)
  else sayFoldersAreEmpty(panel)
}

export const makeTemplatesOfMarked = oneAtATime(async (panel: Panel) => {
  const boards = await withUnsavedChanges(markedBoards(panel))
  if (!boards.length) return sayFoldersAreEmpty(panel)
  const [only] = boards.length === 1 ? boards : []
  const title = only && (await inputBox('Guardar como plantilla', only.title))
  if (only && !title) return
  if (await saveTemplates(panel, boards, title ?? undefined)) stopSelecting(panel)
})

export async function moveMarked(panel: Panel): Promise<void> {
  const { boards, folders } = panel.state.getState()
  if (boards.size || folders.size) await moveOrCopyItems(panel, expandToExercises(boards), [...folders])
}

export async function deleteMarked(panel: Panel): Promise<void> {
  const boards = markedBoards(panel)
  const folders = markedFolders(panel)
  const count = folders.size
  const sure = await confirmBox(
    svg`¿Borrar ${counted(boards.length, 'pizarra')}${count > 0 && ` y ${counted(count, 'carpeta')} (con sus subcarpetas)`}? ${count > 0 && 'Se borran también todas las pizarras que hay dentro. '}No se puede deshacer.`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Borrar', v: true, cls: 'primary' },
    ],
  )
  if (!sure) return
  await deleteBoards(boards)
  let isStored = true
  if (count) {
    const shown = shownFolder(panel)
    session.folders = session.folders.filter(({ id }) => !folders.has(id))
    isStored = await saveBoardFolders()
    if (shown && folders.has(shown)) showFolder(panel, null)
  }
  clearMarks(panel)
  bumpRev()
  if (isStored) showToast(count ? 'Carpetas y pizarras borradas' : 'Pizarras borradas')
}

/** Writes the marked boards to a backup file. */
export async function saveMarked({ state, backup, close }: Panel): Promise<void> {
  const { boards } = state.getState()
  if (!backup || !(await exportBackup(backup.boards.filter(({ id }) => boards.has(id))))) return
  close()
  backup.done()
}

/** The marked boards with their exercises, and whatever lies in the marked folders. */
function markedBoards(panel: Panel): Board[] {
  const folders = markedFolders(panel)
  const inside = [...session.saved.values()].filter(({ tpl, folder }) => !tpl && folders.has(folder!))
  const ids = [...panel.state.getState().boards, ...inside.map(({ id }) => id)]
  return expandToExercises(ids).map(id => session.saved.get(id)!)
}

/** The marked folders with everything below them. */
function markedFolders({ state }: Panel): Set<string> {
  return new Set([...state.getState().folders].flatMap(id => [id, ...boardDescendantFolders(id)]))
}

function sayFoldersAreEmpty({ state }: Panel): void {
  if (state.getState().folders.size) showToast('Las carpetas marcadas están vacías')
}
