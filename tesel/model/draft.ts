import { windowName } from '../../common/window-name.ts'
import { contentOf } from './board.ts'
import { boardContext } from './context.ts'
import { sanitizeBoard } from './sanitize.ts'
import { session } from './session.ts'
import { boardStore } from './store.ts'
import type { Board } from './types.ts'

/**
 * The open board as the coach sees it, saved or not: the next start opens it. There is one draft for all windows, and the
 * window in use writes it. Before that, it stores the other windows' unsaved drafts elsewhere (`SET_ASIDE_KEY`).
 */
export interface BoardDraft {
  board: Board
  dirty: boolean
}

/** A draft under the name of the window that wrote it. */
interface WindowDraft extends BoardDraft {
  window: string
}

/** Keeps the draft in the board store. Inside the planner, `keep` is replaced, and sends unsaved boards there. */
export const draftKeeper = {
  keep: (draft: WindowDraft): Promise<unknown> => boardStore.set('draft', draft),
}

/** Milliseconds from a change until the draft is written, even if somebody goes on drawing without a pause. */
const DRAFT_DELAY_MS = 300
let waiting: ReturnType<typeof setTimeout> | undefined

/** Whether this window was the last to write the draft, as far as it knows. */
let isOurs = false

/** Gives this window its name. */
const thisWindow = windowName('velmar-tesel')
/** This window's name. */
let own = ''

/**
 * The board's content as another window has it, too, since one has opened the other's draft. An unsaved board with just this
 * content may be replaced here: nothing is lost.
 */
let sharedContent = ''

/** The board store's key for the unsaved drafts of other windows, open or closed, that were set aside. */
const SET_ASIDE_KEY = 'drafts'

/** The board has changed: it can be saved, and its draft is written soon. */
export function markDirty(): void {
  session.dirty = true
  waiting ??= setTimeout(saveDraft, DRAFT_DELAY_MS)
}

/** Writes the draft now. */
export async function saveDraft(): Promise<void> {
  if (!isOurs) await setOthersAside()
  await writeDraft()
}

/** The draft that this window opens: its own from before a reload, else one that is unsaved, else the latest. */
export async function readDraft(): Promise<WindowDraft | undefined> {
  const drafts = await readDrafts()
  const before = thisWindow.before()
  const draft =
    drafts.find(({ window }) => window === before) ?? drafts.find(({ dirty }) => dirty) ?? drafts[0]
  // This window takes the name of the one that wrote the draft, unless that is still open: the draft is then its own.
  own ||= await thisWindow.take(draft ? [draft.window] : [])
  if (draft && draft.window !== own) sharedContent = contentOf(draft.board)
  return draft
}

/**
 * Called when another window has written its draft. If that has the same content as the unsaved board here, replacing this
 * board loses nothing.
 */
export function noteOthersDraft(draft: Partial<BoardDraft> | undefined): void {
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

async function setOthersAside(): Promise<void> {
  const drafts = await readDrafts()
  // Of each other window, only the latest draft counts. It comes first in the list.
  const others = drafts.filter(
    (draft, i) =>
      draft.dirty &&
      draft.window !== own &&
      !goesOnHere(draft) &&
      drafts.findIndex(({ window }) => window === draft.window) === i,
  )
  // Without any others, the list of those that were set aside before is emptied.
  if (others.length || drafts.length > 1) void boardStore.set(SET_ASIDE_KEY, others)
}

/** Whether this window goes on with the work of that draft, which needn't be set aside then. */
function goesOnHere({ board }: BoardDraft): boolean {
  return board.id === boardContext.board?.id && contentOf(board) === sharedContent
}

/** The draft, and those that were set aside. */
async function readDrafts(): Promise<WindowDraft[]> {
  const [draft, others] = await Promise.all([boardStore.get('draft'), boardStore.get(SET_ASIDE_KEY)])
  return [draft, ...(Array.isArray(others) ? others : [])].flatMap(
    (entry: Partial<WindowDraft> | undefined) => {
      if (!Array.isArray(entry?.board?.items)) return []
      const board = sanitizeBoard(entry.board)
      // Drafts of earlier versions name no window.
      return { board, dirty: entry.dirty === true, window: entry.window ?? board.id }
    },
  )
}

// Phones end an app in the background without notice: the draft must be written before. Other windows' drafts needn't be set
// aside now: `saveDraft` did that when this window opened its board, or came into use again.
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
