import { migrateBoardView } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { saveDraft } from '../../model/draft.ts'
import { deepClone } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { cancelGesture } from '../canvas/gesture.ts'
import { resetZoom } from '../canvas/viewport.ts'
import { exitSketchState } from '../sketch/sketch-mode.ts'

/** Shows a board on the stage, and stores it as the draft that the next start opens. */
export function openBoard(board: Board): void {
  showBoard(board)
  void saveDraft()
}

/** Shows a copy of a board on the stage: the library's record must not change before the board is saved. */
export function showBoard(board: Board): void {
  cancelGesture()
  exitSketchState()
  const copy = deepClone(board)
  migrateBoardView(copy)
  boardContext.board = copy
  resetZoom()
  Object.assign(session, { undoS: [], redoS: [], tool: 'select', conePick: [] })
  selectItem(null)
  renderBoard()
  session.dirty = false
}
