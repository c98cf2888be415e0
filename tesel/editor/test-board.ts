import { afterEach, vi } from 'vitest'
import { boardContext } from '../model/context.ts'
import { selectItem, session } from '../model/session.ts'
import type { Board, BoardItem, LineItem, MaterialItem, TokenItem, ZoneItem } from '../model/types.ts'
import { uiStore } from '../model/ui-store.ts'

/** A board for tests of the editor's rules, opened afresh: nothing selected, nothing to undo. */
export function openTestBoard(items: BoardItem[], more: Partial<Board> = {}): Board {
  const board: Board = {
    id: 'b',
    title: '',
    view: 'area',
    items,
    legend: true,
    created: 0,
    updated: 0,
    ...more,
  }
  boardContext.board = board
  Object.assign(session, { undoS: [], redoS: [], dirty: false, tool: 'select', clip: null, conePick: [] })
  selectItem(null)
  uiStore.setState({ toastMsg: '' })
  return board
}

export function token(id: string, more: Partial<TokenItem> = {}): TokenItem {
  return { id, t: 'tok', kind: 'pl', color: '#FFFFFF', x: 0, y: 10, rot: -90, ...more }
}

export function line(id: string, more: Partial<LineItem> = {}): LineItem {
  return { id, t: 'line', kind: 'pass', color: '#4FC3F0', x1: 0, y1: 10, x2: 10, y2: 10, ...more }
}

export function zone(id: string, more: Partial<ZoneItem> = {}): ZoneItem {
  return { id, t: 'zone', shape: 'rect', color: '#F2C230', x: 0, y: 10, w: 4, h: 2, rot: 0, ...more }
}

export function material(id: string, more: Partial<MaterialItem> = {}): MaterialItem {
  return { id, t: 'mat', kind: 'ball', color: '#FFFFFF', x: 0, y: 10, rot: 0, ...more }
}

export function lastToast(): string {
  return uiStore.getState().toastMsg
}

// A change writes the draft when the hand rests: no test waits for that.
vi.useFakeTimers()
afterEach(() => {
  vi.clearAllTimers()
  boardContext.board = null
})
