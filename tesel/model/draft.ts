import { windowName } from '../../common/window-name.ts'
import { contentOf } from './board.ts'
import { boardContext } from './context.ts'
import { sanitizeBoard } from './sanitize.ts'
import { session } from './session.ts'
import { boardStore } from './store.ts'
import type { Board } from './types.ts'

/**
 * The open board as it was last seen, saved or not: the next start opens it. All windows share one draft. The window in
 * use writes it, after setting aside what the others have not saved.
 */
export interface BoardDraft {
  board: Board
  dirty: boolean
}

/** A draft under the name of the window that wrote it. */
interface WindowDraft extends BoardDraft {
  window: string
}

/** Keeps the draft in the board store. In the planner's frame `keep` is replaced: the planner keeps the draft there. */
export const draftKeeper = {
  keep: (draft: WindowDraft): Promise<unknown> => boardStore.set('draft', draft),
}

/** Milliseconds from a change until the draft is written, even if somebody goes on drawing without a pause. */
const GATHER = 300
let waiting: ReturnType<typeof setTimeout> | undefined

/** Whether this window was the last to write the draft, as far as it knows. */
let isOurs = false

const thisWindow = windowName('velmar-tesel')
/** This window's name. */
let own = ''

/** The content that this window last had in common with another one, because one had opened the other's draft. */
let sharedContent = ''

/** The board store's key for the unsaved drafts of other windows, open or closed, that were set aside. */
const PUT_BY = 'drafts'

/** The board has changed: it can be saved, and its draft is written soon. */
export function markDirty(): void {
  session.dirty = true
  waiting ??= setTimeout(saveDraft, GATHER)
}

/** Writes the draft now. */
export async function saveDraft(): Promise<void> {
  if (!isOurs) await putOthersBy()
  await writeDraft()
}

/** The draft that this window opens: its own from before a reload, else one that is unsaved, else the latest. */
export async function readDraft(): Promise<WindowDraft | undefined> {
  const drafts = await readDrafts()
  const before = thisWindow.before()
  const draft =
    drafts.find(({ window }) => window === before) ?? drafts.find(({ dirty }) => dirty) ?? drafts[0]
  // Goes on under the name of the window that wrote the draft, unless that is still open.
  own ||= await thisWindow.take(draft ? [draft.window] : [])
  if (draft && draft.window !== own) sharedContent = contentOf(draft.board)
  return draft
}

/** Called when another window has written the draft. If that is this window's unsaved board, both windows have it now. */
export function loseDraft(draft: Partial<BoardDraft> | undefined): void {
  isOurs = false
  const open = boardContext.board
  if (!session.dirty || !open || draft?.board?.id !== open.id) return
  const content = contentOf(open)
  if (contentOf(draft.board) === content) sharedContent = content
}

/** Lets the open board be replaced, unless it has unsaved changes that no other window has. Returns whether it may be. */
export function releaseOpenBoard(): boolean {
  const hasOwnWork = session.dirty && contentOf(boardContext.board!) !== sharedContent
  if (hasOwnWork) return false
  sharedContent = ''
  return true
}

async function writeDraft(): Promise<void> {
  clearTimeout(waiting)
  waiting = undefined
  const { board } = boardContext
  if (!board) return
  isOurs = true
  await draftKeeper.keep({ board, dirty: session.dirty, window: own })
}

async function putOthersBy(): Promise<void> {
  const drafts = await readDrafts()
  // Of each other window the latest draft, which comes first in the list, if that is unsaved.
  const others = drafts.filter(
    (draft, i) =>
      draft.dirty &&
      draft.window !== own &&
      !goesOnHere(draft) &&
      drafts.findIndex(({ window }) => window === draft.window) === i,
  )
  // Without any others, the list of those that were set aside before is emptied.
  if (others.length || drafts.length > 1) void boardStore.set(PUT_BY, others)
}

/** Whether this window goes on with the work of that draft, which needn't be set aside then. */
function goesOnHere({ board }: BoardDraft): boolean {
  return board.id === boardContext.board?.id && contentOf(board) === sharedContent
}

/** The draft, and those that were set aside. */
async function readDrafts(): Promise<WindowDraft[]> {
  const [draft, others] = await Promise.all([boardStore.get('draft'), boardStore.get(PUT_BY)])
  return [draft, ...(Array.isArray(others) ? others : [])].flatMap(
    (entry: Partial<WindowDraft> | undefined) => {
      if (!Array.isArray(entry?.board?.items)) return []
      const board = sanitizeBoard(entry.board)
      // Drafts of earlier versions name no window.
      return { board, dirty: entry.dirty === true, window: entry.window ?? board.id }
    },
  )
}

// Phones end an app in the background without notice: the draft must be written before.
function saveWaitingDraft(): void {
  if (waiting !== undefined) void writeDraft()
}

/** This window is in use again: the next start is to open its board. */
function takeDraftBack(): void {
  if (!isOurs && boardContext.board) void saveDraft()
}

// Chromium drops some of what a page writes in its last moment, so each sign of leaving counts.
globalThis.addEventListener?.('beforeunload', saveWaitingDraft)
globalThis.addEventListener?.('pagehide', saveWaitingDraft)
globalThis.addEventListener?.('blur', saveWaitingDraft)
globalThis.addEventListener?.('focus', takeDraftBack)
globalThis.document?.addEventListener('visibilitychange', () => {
  if (document.hidden) saveWaitingDraft()
  else takeDraftBack()
})
