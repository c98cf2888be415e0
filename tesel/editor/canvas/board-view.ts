import { boardContext } from '../../model/context.ts'
import { fitItemsToView } from '../../model/fit.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem } from '../../model/session.ts'
import type { ViewKey } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { resetZoom } from './viewport.ts'

/** Which part of the field the board shows, and the grid on it. */

export function changeView(view: ViewKey): void {
  const { board } = boardContext
  if (!board || board.view === view) return
  pushUndo()
  board.view = view
  selectItem(null)
  resetZoom()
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
