import { boardContext } from './context.ts'
import { markDirty } from './draft.ts'
import { renderBoard } from './render-board.ts'
import { renderHooks } from './render-hooks.ts'
import { session } from './session.ts'
import type { Board, Sketch } from './types.ts'
import { bumpRev } from './ui-store.ts'

const MOST_STEPS = 100

/** What one step brings back. The key `sk` is there only when the step covers the free-hand layer too. */
type Snapshot = Pick<Board, 'view' | 'items' | 'legend' | 'hidden' | 'grid'> & { sk?: Sketch | null }

/** Stores the board's state for undo. Call it before each change. */
export function pushUndo(withSketch = false): void {
  if (!boardContext.board) return
  keepStep(withSketch)
  markDirty()
}

/** The same for a change that comes from another window, which leaves nothing to save here. */
export function keepStep(withSketch: boolean): void {
  keep(session.undoS, boardContext.board!, withSketch)
  session.redoS = []
  session.popCk = false
}

export function undo(): void {
  step(session.undoS, session.redoS)
}

export function redo(): void {
  step(session.redoS, session.undoS)
}

/**
 * Runs `change`. If that stores a step, returns a function that takes it back without leaving a step to undo or redo. The
 * function does nothing if another change has followed, or if the coach has undone this one.
 */
export function trackChange(change: () => void): (() => void) | undefined {
  const { redoS, dirty } = session
  change()
  // Each new step begins a new list of steps to redo, which tells it from all others.
  const own = session.redoS
  if (own === redoS) return undefined
  return () => {
    if (session.redoS !== own || own.length) return
    undo()
    Object.assign(session, { redoS, dirty })
    bumpRev()
  }
}

function step(from: string[], to: string[]): void {
  const { board } = boardContext
  const text = board && from.pop()
  if (!text) return
  const snapshot: Snapshot = JSON.parse(text)
  keep(to, board, 'sk' in snapshot)
  restore(board, snapshot)
}

function keep(steps: string[], board: Board, withSketch: boolean): void {
  const { view, items, legend, grid = 0, hidden = [] } = board
  const snapshot: Snapshot = { view, items, legend, grid, hidden }
  if (withSketch) snapshot.sk = board.sk ?? null
  steps.push(JSON.stringify(snapshot))
  if (steps.length > MOST_STEPS) steps.shift()
}

function restore(board: Board, { view, items, legend, grid, hidden = [], sk }: Snapshot): void {
  Object.assign(board, { view, items, legend, hidden })
  if (grid) board.grid = grid
  else delete board.grid
  if (sk !== undefined) {
    if (sk) board.sk = sk
    else delete board.sk
    renderHooks.renderSk()
  }

  const ids = new Set(items.map(({ id }) => id))
  if (session.sel && !ids.has(session.sel)) session.sel = null
  session.multi = session.multi.filter(id => ids.has(id))
  session.popCk = false
  markDirty()
  renderBoard()
}
