import { openBoard } from '../../editor/commands/open-board.ts'
import { inputBox } from '../../editor/dialogs/boxes.ts'
import { newBoard } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { openExportDialog } from '../export/open-export.tsx'
import { beginAtTop } from '../sheets/begin-at-top.ts'
import {
  deleteFromLibrary,
  duplicateBoards,
  focusTitle,
  makeTemplate,
  newBoardFromTemplate,
} from './board-commands.ts'
import { chooseNewBoardKind, chooseTemplate } from './choosers.tsx'
import { foldedLibrarySections } from './folded.ts'
import { openFromLibrary } from './library-phases.ts'
import { expandToExercises, moveOrCopyItems } from './move-items.ts'
import { type Panel, shownFolder } from './panel.ts'
import { addPhase, adjacentPhase, lastPhaseByExercise, phaseBadge } from './phases.ts'
import { confirmUnsaved, withUnsavedChanges } from './save-board.ts'

/** The actions of the library's cards. Those that open another board ask about unsaved changes first. */

/** Opens a card's board. For a template, this is the template itself, not a new board made from it. */
export async function openCard({ close }: Panel, board: Board): Promise<void> {
  if (board.id === boardContext.board?.id) return close()
  if (!(await confirmUnsaved())) return
  openFromLibrary(board)
  if (board.tpl) showToast('Editando la plantilla: lo que guardes cambia la plantilla')
  close()
}

export async function startFromTemplate({ close }: Panel, template: Board): Promise<void> {
  if (!(await confirmUnsaved())) return
  newBoardFromTemplate(asSaved(template))
  close()
}

/** Starts a new board in the folder shown. If there are templates, the coach can choose one. */
export async function startNewBoard(panel: Panel): Promise<void> {
  const templates = [...session.saved.values()].filter(({ tpl }) => tpl)
  const kind = templates.length ? await chooseNewBoardKind() : 'blank'
  const template = kind === 'tpl' && (await chooseTemplate(templates))
  if (!(kind === 'blank' || template) || !(await confirmUnsaved())) return
  const folder = shownFolder(panel)
  if (template) newBoardFromTemplate(asSaved(template), folder)
  else {
    openBoard(folder ? { ...newBoard(), folder } : newBoard())
    focusTitle()
  }
  panel.close()
}

/** The newest record of a template: `confirmUnsaved` may have saved this very template, and so replaced its record. */
function asSaved(board: Board): Board {
  return session.saved.get(board.id) ?? board
}

export async function exportCard(_: Panel, board: Board): Promise<void> {
  openExportDialog(await withUnsavedChanges([board]))
}

/** Shows another phase of the exercise, on the card and on the stage. */
export async function stepPhase(_: Panel, board: Board, step: -1 | 1): Promise<void> {
  const phase = adjacentPhase(board, step)
  if (!phase) return
  const isOpen = phase.id === boardContext.board?.id
  if (!isOpen && !(await confirmUnsaved())) return
  lastPhaseByExercise.set(phase.ex!, phase.id)
  if (isOpen) bumpRev()
  else openFromLibrary(phase)
}

export async function addNextPhase({ close }: Panel, { id }: Board): Promise<void> {
  if (!(await confirmUnsaved())) return
  // `confirmUnsaved` may have saved this very board, which puts another record in its place.
  const board = session.saved.get(id)
  const phase = board && (await addPhase(board))
  if (!phase) return
  openFromLibrary(phase)
  close()
  showToast(`${phaseBadge(phase)} creada: es una copia de la anterior, mueve lo que cambia`)
}

export async function duplicateCard(_: Panel, board: Board): Promise<void> {
  if (await duplicateBoards(await withUnsavedChanges([board]))) showToast('Pizarra duplicada')
  bumpRev()
}

export async function saveCardAsTemplate(panel: Panel, board: Board): Promise<void> {
  const drawn = await withUnsavedChanges([board])
  const title = await inputBox('Guardar como plantilla', drawn[0]!.title)
  if (title) await saveTemplates(panel, drawn, title)
}

/** Makes templates of boards. `title` is only for a single one. Returns whether all are stored. */
export async function saveTemplates(
  panel: Panel,
  boards: readonly Board[],
  title?: string,
): Promise<boolean> {
  for (const board of boards) if (!(await makeTemplate(board, title ?? board.title))) return false
  // Unfolds the section of the templates.
  foldedLibrarySections.set('__t', false)
  showToast(
    boards.length === 1
      ? 'Plantilla guardada: la tienes arriba en «Plantillas»'
      : `${boards.length} plantillas guardadas: las tienes arriba en «Plantillas»`,
  )
  beginAtTop(panel.body.current)
  bumpRev()
  return true
}

export async function moveCard(panel: Panel, { id }: Board): Promise<void> {
  await moveOrCopyItems(panel, expandToExercises([id]), [])
}

export async function deleteCard(_: Panel, board: Board): Promise<void> {
  if (await deleteFromLibrary(board)) bumpRev()
}
