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
  /** The undo step of the change. An edit after undoing it can record an identical step, so `view` is compared as well. */
  step: string | undefined
  strokes: readonly SketchStroke[] | undefined
}

let lastChange: ViewChange | undefined

export function changeView(view: ViewKey): void {
  const { board } = boardContext
  if (!board || board.view === view) return
  selectItem(null)
  resetZoom()
  // If the last change was one of the view, too, it is undone first: fitting items from view to view would squeeze them ever
  // closer. Not after sketching, since the strokes were drawn around the items where they are now.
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
