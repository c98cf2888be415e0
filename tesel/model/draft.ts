import { boardContext } from './context.ts'
import { sanitizeBoard } from './sanitize.ts'
import { session } from './session.ts'
import { boardStore } from './store.ts'
import type { Board } from './types.ts'

/** The open board as it was last seen, saved or not: the next start goes on from here. */
export interface BoardDraft {
  board: Board
  dirty: boolean
}

const QUIET = 700
let waiting: ReturnType<typeof setTimeout> | undefined

/** The board has changed: it can be saved, and its draft is written after a pause. */
export function markDirty(): void {
  session.dirty = true
  clearTimeout(waiting)
  waiting = setTimeout(saveDraft, QUIET)
}

/** Writes the draft now. */
export async function saveDraft(): Promise<void> {
  clearTimeout(waiting)
  waiting = undefined
  const { board } = boardContext
  if (board) await boardStore.set('draft', { board, dirty: session.dirty } satisfies BoardDraft)
}

export async function readDraft(): Promise<BoardDraft | undefined> {
  const draft = (await boardStore.get('draft')) as Partial<BoardDraft> | undefined
  if (!Array.isArray(draft?.board?.items)) return
  return { board: sanitizeBoard(draft.board), dirty: draft.dirty === true }
}

// Phones end an app that is out of sight without asking: nothing may be waiting by then.
function saveWaitingDraft(): void {
  if (waiting !== undefined) void saveDraft()
}
globalThis.addEventListener?.('pagehide', saveWaitingDraft)
globalThis.document?.addEventListener('visibilitychange', () => {
  if (document.hidden) saveWaitingDraft()
})
