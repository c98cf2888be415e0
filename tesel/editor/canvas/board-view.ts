import { boardContext } from '../../model/context.ts'
import { fitItemsToView } from '../../model/fit.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import type { SketchStroke, ViewKey } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo, undo } from '../../model/undo.ts'
import { resetZoom } from './viewport.ts'

/** Which part of the field the board shows, and the grid on it. */

interface ViewChange {
  view: ViewKey
  /**
   * The undo step that the change stored. If the change is undone, the next edit stores an equal step: so `view` is
   * compared, too.
   */
  step: string | undefined
  strokes: readonly SketchStroke[] | undefined
}

let lastChange: ViewChange | undefined

export function changeView(view: ViewKey): void {
  const { board } = boardContext
  if (!board || board.view === view) return
  selectItem(null)
  resetZoom()
  // If the last change was also one of the view, it is undone first: otherwise each view would squeeze the items closer
  // together. It isn't undone if something was sketched since: the strokes belong to the items' present positions.
  const isLast = lastChange?.view === board.view && lastChange.step === session.undoS.at(-1)
  if (isLast && lastChange?.strokes === board.sk?.s) undo()
  lastChange = undefined
  if (board.view === view) return
  pushUndo()
  lastChange = { view, step: session.undoS.at(-1), strokes: board.sk?.s }
  board.view = view
  const moved = fitItemsToView(board.items, view)
  renderBoard()
  if (moved) showToast('He recolocado los elementos para que quepan en esta vista')
}

/** Shows a grid with a dot every `step` metres, or none if `step` is 0. */
export function setGrid(step: number): void {
  const { board } = boardContext
  if (!board || (board.grid ?? 0) === step) return
  pushUndo()
  if (step) board.grid = step
  else delete board.grid
  renderBoard()
}

export function removeGrid(): void {
  if (!boardContext.board?.grid) return
  setGrid(0)
  showToast('Cuadrícula quitada')
}
