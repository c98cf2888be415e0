import { windowName } from '../../common/window-name.ts'
import { contentOf } from './board.ts'
import { boardContext } from './context.ts'
import { sanitizeBoard } from './sanitize.ts'
import { session } from './session.ts'
import { boardStore } from './store.ts'
import type { Board } from './types.ts'

/**
 * The open board as it was last seen, saved or not: the next start goes on from here. Windows share the one draft:
 * whichever is in use has it, and puts by what others have not saved.
 */
export interface BoardDraft {
  board: Board
  dirty: boolean
}

/** A draft under the name of the window that wrote it. */
interface WindowDraft extends BoardDraft {
  window: string
}

/** Where the draft is kept. */
export const draftKeeper = {
  keep: (draft: WindowDraft): Promise<unknown> => boardStore.set('draft', draft),
}

/** How long changes gather, in ms. They don't wait for a pause: who draws on and on makes none. */
const GATHER = 300
let waiting: ReturnType<typeof setTimeout> | undefined

/** Whether the draft is this window's, as far as it has heard. */
let isOurs = false

const thisWindow = windowName('velmar-tesel')
/** This window's name. */
let own = ''

/** The content of the open board when this window went on with another one's work, or that with this one's. */
let shared = ''

/** The unsaved work of other windows, open or gone. */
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

/**
 * What this window goes on with: what it showed before it was loaded anew, else what nobody has saved, else what was
 * seen last.
 */
export async function readDraft(): Promise<WindowDraft | undefined> {
  const drafts = await readDrafts()
  const before = thisWindow.before()
  const draft =
    drafts.find(({ window }) => window === before) ?? drafts.find(({ dirty }) => dirty) ?? drafts[0]
  own ||= await thisWindow.take(draft ? [draft.window] : [])
  if (draft && draft.window !== own) shared = contentOf(draft.board)
  return draft
}

/** Another window has written the draft; it may go on with what is unsaved here. */
export function loseDraft(draft: Partial<BoardDraft> | undefined): void {
  isOurs = false
  const open = boardContext.board
  if (!session.dirty || !open || draft?.board?.id !== open.id) return
  const content = contentOf(open)
  if (contentOf(draft.board) === content) shared = content
}

/** Whether nothing is unsaved here but what another window has gone on with. Then it is that window's alone. */
export function leaveToOthers(): boolean {
  if (session.dirty && contentOf(boardContext.board!) !== shared) return false
  shared = ''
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
  const others = drafts.filter(
    (draft, i) =>
      draft.dirty &&
      draft.window !== own &&
      !isShared(draft) &&
      drafts.findIndex(({ window }) => window === draft.window) === i,
  )
  if (others.length || drafts.length > 1) void boardStore.set(PUT_BY, others)
}

/** This window has the same work, and goes on with it. */
function isShared({ board }: BoardDraft): boolean {
  return board.id === boardContext.board?.id && contentOf(board) === shared
}

/** The draft, and what was put by. */
async function readDrafts(): Promise<WindowDraft[]> {
  const [draft, others] = await Promise.all([boardStore.get('draft'), boardStore.get(PUT_BY)])
  return [draft, ...(Array.isArray(others) ? others : [])].flatMap(
    (entry: Partial<WindowDraft> | undefined) => {
      if (!Array.isArray(entry?.board?.items)) return []
      const board = sanitizeBoard(entry.board)
      // Older ones name no window.
      return { board, dirty: entry.dirty === true, window: entry.window ?? board.id }
    },
  )
}

// Phones end an app that is out of sight without asking: nothing may be waiting by then.
function saveWaitingDraft(): void {
  if (waiting !== undefined) void writeDraft()
}

/** Back in use: this is what a next start goes on with. */
function takeDraftBack(): void {
  if (!isOurs && boardContext.board) void saveDraft()
}

// Of what a page writes in its last moment, Chromium drops some.
globalThis.addEventListener?.('beforeunload', saveWaitingDraft)
globalThis.addEventListener?.('pagehide', saveWaitingDraft)
globalThis.addEventListener?.('blur', saveWaitingDraft)
globalThis.addEventListener?.('focus', takeDraftBack)
globalThis.document?.addEventListener('visibilitychange', () => {
  if (document.hidden) saveWaitingDraft()
  else takeDraftBack()
})
