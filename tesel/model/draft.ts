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

/** Where the draft is kept. */
export const draftKeeper = {
  keep: (draft: BoardDraft): Promise<unknown> => boardStore.set('draft', draft),
}

/** How long changes gather, in ms. They don't wait for a pause: who draws on and on makes none. */
const GATHER = 300
let waiting: ReturnType<typeof setTimeout> | undefined

/** Whether the draft is this window's, as far as it has heard. */
let isOurs = false

/** The board with unsaved work of this window's own. */
let unsaved: string | null = null

/** The content of the open board when another window went on with it. */
let handedOver = ''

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
 * What this window goes on with: the board that it showed before it was loaded anew, else what nobody has saved, else
 * what was seen last.
 */
export async function readDraft(): Promise<BoardDraft | undefined> {
  const drafts = await readDrafts()
  const shown = shownBoard.read()
  const draft =
    drafts.find(({ board }) => board.id === shown) ?? drafts.find(({ dirty }) => dirty) ?? drafts[0]
  unsaved = draft?.dirty ? draft.board.id : null
  return draft
}

/** Another window has written the draft; it may go on with what is unsaved here. */
export function loseDraft(draft: Partial<BoardDraft> | undefined): void {
  isOurs = false
  const open = boardContext.board
  if (!session.dirty || !open || draft?.board?.id !== open.id) return
  const content = contentOf(open)
  if (contentOf(draft.board) === content) handedOver = content
}

/** Whether nothing is unsaved here but what another window has gone on with. Then it is that window's alone. */
export function leaveToOthers(): boolean {
  if (session.dirty && contentOf(boardContext.board!) !== handedOver) return false
  unsaved = null
  return true
}

async function writeDraft(): Promise<void> {
  clearTimeout(waiting)
  waiting = undefined
  const { board } = boardContext
  if (!board) return
  isOurs = true
  unsaved = session.dirty ? board.id : null
  shownBoard.write(board.id)
  await draftKeeper.keep({ board, dirty: session.dirty })
}

async function putOthersBy(): Promise<void> {
  const drafts = await readDrafts()
  const theirs = drafts.filter(({ board, dirty }) => dirty && board.id !== unsaved)
  const others = theirs.filter(
    ({ board: { id } }, i) => theirs.findIndex(({ board }) => board.id === id) === i,
  )
  if (others.length || drafts.length > 1) void boardStore.set(PUT_BY, others)
}

/** The draft, and what was put by. */
async function readDrafts(): Promise<BoardDraft[]> {
  const [draft, others] = await Promise.all([boardStore.get('draft'), boardStore.get(PUT_BY)])
  return [draft, ...(Array.isArray(others) ? others : [])].flatMap(
    (entry: Partial<BoardDraft> | undefined) =>
      Array.isArray(entry?.board?.items)
        ? { board: sanitizeBoard(entry.board), dirty: entry.dirty === true }
        : [],
  )
}

/** Which board this window shows. It outlasts the page, not the window. */
const shownBoard = {
  read(): string | null {
    try {
      return sessionStorage.getItem('velmar-tesel-abierta')
    } catch {
      return null
    }
  },
  write(id: string): void {
    try {
      if (!session.embed) sessionStorage.setItem('velmar-tesel-abierta', id)
    } catch {}
  },
}

// Phones end an app that is out of sight without asking: nothing may be waiting by then.
function saveWaitingDraft(): void {
  if (waiting !== undefined) void writeDraft()
}

/** Back in use: this is what a next start goes on with. */
function takeDraftBack(): void {
  if (!isOurs && boardContext.board) void saveDraft()
}

globalThis.addEventListener?.('pagehide', saveWaitingDraft)
globalThis.addEventListener?.('blur', saveWaitingDraft)
globalThis.addEventListener?.('focus', takeDraftBack)
globalThis.document?.addEventListener('visibilitychange', () => {
  if (document.hidden) saveWaitingDraft()
  else takeDraftBack()
})
