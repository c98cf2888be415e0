import { afterEach, vi } from 'vitest'
import { boardContext } from '../../model/context.ts'
import { selectItem, session } from '../../model/session.ts'
import { board } from '../../model/test-items.ts'
import type { Board, BoardItem } from '../../model/types.ts'
import { uiStore } from '../../model/ui-store.ts'

/** A board for tests of the editor's rules, opened afresh: nothing selected, nothing to undo. */
export function openTestBoard(items: BoardItem[], more: Partial<Board> = {}): Board {
  const opened = board('b', { items, ...more })
  boardContext.board = opened
  Object.assign(session, { undoS: [], redoS: [], dirty: false, tool: 'select', clip: null, conePick: [] })
  selectItem(null)
  uiStore.setState({ toastMsg: '' })
  return opened
}

export function lastToast(): string {
  return uiStore.getState().toastMsg
}

// A change writes the draft after a pause: no test waits for that.
vi.useFakeTimers()
afterEach(() => {
  vi.clearAllTimers()
  boardContext.board = null
})
