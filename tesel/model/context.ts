import { FIELD_VIEWS, type FieldView } from './catalog.ts'
import { lookUp } from './records.ts'
import type { Board, BoardItem } from './types.ts'

/** The board on screen, which renderers and helpers act on, and how it is shown. */
export const boardContext = {
  board: null as Board | null,
  /** Screen pixels per metre at the current zoom; the editor installs its own. */
  ppu: (): number => 10,
  /** Whether the user works with a finger or a pen: the last pointer was no mouse. */
  touchUI: false,
}

export function findItem(id: string | undefined): BoardItem | undefined {
  return boardContext.board?.items.find(item => item.id === id)
}

/** A view by its key; one that this version does not know is shown as the penalty area. */
export function fieldView(key: string | undefined): FieldView {
  return lookUp(FIELD_VIEWS, key ?? '') ?? FIELD_VIEWS.area
}

/** By how much the board's view enlarges marks, strokes and letters. */
export function viewUnit(): number {
  return fieldView(boardContext.board?.view).u
}

/**
 * Runs a task with another board in the context, then puts the previous one back, unless a third was installed
 * meanwhile. If the task waits for something, the editor shows and changes `board` until it ends.
 */
export function withBoard<T>(board: Board, task: () => T): T {
  const before = boardContext.board
  const putBack = () => {
    if (boardContext.board === board) boardContext.board = before
  }
  boardContext.board = board
  let result: T
  try {
    result = task()
  } catch (error) {
    putBack()
    throw error
  }
  if (result instanceof Promise) return result.finally(putBack) as T
  putBack()
  return result
}
