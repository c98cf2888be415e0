import { boardContext } from '../../model/context.ts'
import { fitItemsToView } from '../../model/fit.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import type { SketchStroke, ViewKey } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo, undo } from '../../model/undo.ts'
import { resetZoom } from './viewport.ts'

/** Which part of the field the board shows, and the grid on it. */

/** The strokes when the view was last changed. Whoever has been drawn around since stays inside them. */
let strokes: readonly SketchStroke[] | undefined

export function changeView(view: ViewKey): void {
  const { board } = boardContext
  if (!board || board.view === view) return
  selectItem(null)
  resetZoom()
  // Straight after another change of view it begins where that one did: looking around squeezes nobody. A step that
  // covers the sketch is what another window has saved.
  const { view: former = board.view, sk } = JSON.parse(session.undoS.at(-1) ?? '{}')
  if (former !== board.view && sk === undefined && board.sk?.s === strokes) undo()
  strokes = board.sk?.s
  if (board.view === view) return
  pushUndo()
  board.view = view
  const moved = fitItemsToView(board.items, view)
  renderBoard()
  if (moved) showToast('He recolocado los elementos para que quepan en esta vista')
}

/** A dot every `step` metres; 0 takes the grid away. */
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
