import { sameJson } from '../../../core/base/same-json.ts'
import { numberOf, recordOf } from '../../../core/base/stored.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, serializeBlock, sortBlocksByPart } from '../../../core/blocks/block.ts'
import { encodeCloudDoc } from '../../../core/cloud/encode.ts'
import { readToSave } from '../../../core/cloud/patient-read.ts'
import { saveBlockAsExercise } from '../../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import { blocksOf } from '../../../core/sessions/session-blocks.ts'
import { replaceSession, writeSession } from '../../../core/sessions/session-store.ts'
import {
  buildSessionSummary,
  normalizeSessionSummary,
  type SessionSummary,
} from '../../../core/sessions/session-summary.ts'
import { type EditorHost, loadMissingExercises } from '../../editor/editor-host.ts'
import { orderNumbers } from './block-order.ts'
import { withCurrentHeader } from './session-day.ts'
import { defaultSessionName } from './session-names.ts'
import { noHeader, type SessionContent, type SessionEditorState } from './session-state.ts'

/** A placeholder for what saving adds to a block: its link, and a number after its name. */
const SAVE_ADDITIONS = { xid: 'x'.repeat(40) }

/** Throws when the cloud would refuse a block. Call this before the first write, or half a session may be written. */
export function assertStorable(blocks: readonly Block[]): void {
  for (const [ord, block] of blocks.entries())
    encodeCloudDoc({ ...serializeBlock(block, ord), ...SAVE_ADDITIONS })
}

/**
 * Saves the filled blocks that aren't in the library yet as new exercises, and returns all blocks with their links. The id
 * of an exercise is made from those of its block and session, so that a repeated save makes no second one.
 */
export async function linkNewExercises(
  { store, tree }: EditorHost,
  blocks: readonly Block[],
  sessionId: string,
): Promise<Block[]> {
  const linked: Block[] = []
  for (const block of blocks) {
    if (block.xid || !isFilled(block)) {
      linked.push(block)
      continue
    }
    await loadMissingExercises(store, tree)
    const xid = `x${sessionId.slice(-6)}${block.id}`
    const name = uniqueName(block.name.trim() || 'Ejercicio', getExerciseStore().exs, xid)
    linked.push({ ...block, xid: await saveBlockAsExercise(store, tree, { ...block, name, xid }, sessionId) })
  }
  return linked
}

function isFilled({ name, text, img, ph = [], mats }: Block): boolean {
  return (
    !!(name.trim() || text.trim() || img || mats.length) || ph.some(phase => phase.img || phase.text.trim())
  )
}

/** A session as it is stored now. */
export interface StoredSession {
  readonly state: SessionEditorState
  /** Nothing when it couldn't be read. */
  readonly summary: SessionSummary | undefined
  /** The stored numbers that give the exercises their order, by the exercises' ids. */
  readonly ords: ReadonlyMap<string, number>
  /** Whether this is the server's answer, not the device's copy. */
  readonly isAnswered: boolean
}

/** Reads what is stored of the session `seen`. Returns nothing if it was deleted. */
export async function readStoredSession(
  host: EditorHost,
  seen: SessionEditorState,
  read = readToSave,
): Promise<StoredSession | undefined> {
  const { store, tree } = host
  const session = store.doc(`${tree}/saved/${seen.cur}`)
  const [document, answer] = await Promise.all([
    read(session).catch(() => undefined),
    read(session.collection('blocks')),
    // Refreshes the device's copy of the calendar place, on which the save builds: it may be old.
    seen.pid && read(store.doc(`${tree}/cal/${seen.pid}`)).catch(() => {}),
  ])
  if (document && !document.exists) return undefined
  const summary = document && normalizeSessionSummary(document.data())
  const ords = new Map(answer.docs.map(doc => [doc.id, numberOf(recordOf(doc.data()).ord)]))
  const isAnswered = !answer.fromCache
  const seenBlocks = new Map(seen.blocks.map(block => [block.id, block]))
  // Equal blocks stay the same objects, so that no keystroke compares their pictures again.
  const stored = blocksOf(answer.docs).map(block => {
    const own = seenBlocks.get(block.id)
    return sameJson(block, own) ? own! : block
  })
  // The device's copy may lack blocks that the cloud still has: these are kept as they were last seen.
  const lost = isAnswered ? [] : seen.blocks.filter(({ id }) => !ords.has(id))
  const { title } = summary ?? seen
  const content: SessionContent = { title, blocks: sortBlocksByPart([...stored, ...lost]) }
  return { state: { ...withCurrentHeader(host, seen), ...content }, summary, ords, isAnswered }
}

/**
 * Writes the blocks of the session `id` that differ from what is `stored`, and its summary: in one step, so that nobody ever
 * finds half of a save. Blocks of `former` that the session no longer has are deleted.
 */
export async function writeSavedSession(
  { store, tree, opening }: EditorHost,
  session: SessionEditorState,
  id: string,
  stored: StoredSession | undefined,
  former: readonly Block[],
): Promise<void> {
  const { title, blocks, cur } = session
  const pathOf = (blockId: string) => `${tree}/saved/${id}/blocks/${blockId}`
  const ords = orderNumbers(blocks.map(block => stored?.ords.get(block.id)))
  const before = new Map(stored?.state.blocks.map(block => [block.id, block]))
  // A block that is missing only in the device's copy counts as stored: the cloud may still have it.
  const isStored = (block: Block, ord: number) =>
    sameJson(block, before.get(block.id)) &&
    (stored?.ords.get(block.id) === ord || (!stored?.isAnswered && !stored?.ords.has(block.id)))

  const made = blocks.flatMap((block, at) => {
    const ord = ords[at]!
    return isStored(block, ord) ? [] : [[pathOf(block.id), serializeBlock(block, ord)] as const]
  })
  const gone = former.filter(({ id }) => !blocks.some(block => block.id === id))
  const parts = [...made, ...gone.map(({ id }) => [pathOf(id)] as const)]

  // The session is new if nothing was found under its new id.
  const isNew = id !== cur && !stored?.summary
  // Whether the session was begun for a time outside the timetable.
  const newx = isNew && opening.spot?.x
  const name = title || defaultSessionName(isNew ? cur : id)
  // Without the header, which is stored in the calendar.
  const figures = { ...buildSessionSummary(blocks, { ...session, ...noHeader }, { newx }), name }
  if (!isNew)
    return replaceSession(store, tree, id, ({ tcopy, delAt, ...kept }) => ({ ...kept, ...figures }), parts)
  // A copy made in the list of favourites becomes a favourite too, so that it shows there.
  const fav = !!cur && opening.from === 'favs'
  await writeSession(store, tree, { ...figures, id, fav, ccol: '', tag: '' }, parts)
}
