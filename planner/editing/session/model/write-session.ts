import { getCalendarStore } from '../../../core/agenda/calendar-store.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, normalizeBlocks, serializeBlock } from '../../../core/blocks/block.ts'
import { encodeCloudDoc } from '../../../core/cloud/encode.ts'
import { inTime } from '../../../core/cloud/store.ts'
import { saveBlockAsExercise } from '../../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import { getSessionStore, writeSession } from '../../../core/sessions/session-store.ts'
import { buildSessionSummary, normalizeSessionSummary } from '../../../core/sessions/session-summary.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { defaultSessionName } from './session-names.ts'
import type { SessionEditorState } from './session-state.ts'

/** Stands in for what a save adds to a block: its link, and a number after its name. */
const SAVE_ADDITIONS = { xid: 'x'.repeat(32) }

/** Throws when the cloud would refuse a block: that must be known before half a session is written. */
export function assertStorable(blocks: readonly Block[]): void {
  for (const [ord, block] of blocks.entries())
    encodeCloudDoc({ ...serializeBlock(block, ord), ...SAVE_ADDITIONS })
}

/**
 * Saves the filled blocks that aren't in the library yet as its exercises, and returns all with their links.
 * `made` gets each new link by the block's id; one that it has already, from a save that failed, is used again.
 */
export async function linkNewExercises(
  { store, tree }: EditorHost,
  blocks: readonly Block[],
  sessionId: string,
  made: Map<string, string>,
): Promise<Block[]> {
  for (const block of blocks.filter(block => !block.xid && isFilled(block))) {
    const xid = made.get(block.id)
    const name = uniqueName(block.name.trim() || 'Ejercicio', getExerciseStore().exs, xid)
    made.set(block.id, await saveBlockAsExercise(store, tree, { ...block, name, xid }, sessionId))
  }
  return blocks.map(block =>
    !block.xid && made.has(block.id) ? { ...block, xid: made.get(block.id) } : block,
  )
}

function isFilled({ name, text, img, ph = [], mats }: Block): boolean {
  return (
    !!(name.trim() || text.trim() || img || mats.length) || ph.some(phase => phase.img || phase.text.trim())
  )
}

/**
 * The ids of a session's blocks that this editor has read or written. A block that it has never changed comes with
 * the version that was read.
 */
export type KnownBlocks = Map<string, Block | undefined>

/**
 * Writes the blocks and the summary of the session `id`, and keeps `known` up. Another device may have saved the
 * session meanwhile: the blocks that it has added stay, and so do its changes to blocks that weren't changed here.
 */
export async function writeSavedSession(
  host: EditorHost,
  { title, blocks, cur }: SessionEditorState,
  id: string,
  known: KnownBlocks,
): Promise<void> {
  const { store, tree } = host
  const blockPath = (blockId: string) => `${tree}/saved/${id}/blocks/${blockId}`
  const isHere = (blockId: string) => blocks.some(block => block.id === blockId)
  const [marks, stored] =
    id === cur
      ? await Promise.all([keptOfSummary(host, id), storedBlocks(host, id)])
      : [{ fav: false, ccol: '', tag: '' }, []]
  const added = stored.filter(block => !known.has(block.id) && !isHere(block.id))
  const written: Block[] = []

  for (const [ord, own] of blocks.entries()) {
    const read = known.get(own.id)
    // A link to the library is the save's doing, not the coach's.
    const isUntouched = !!read && sameJson({ ...own, xid: read.xid }, read)
    const theirs = isUntouched ? stored.find(block => block.id === own.id) : undefined
    const block = theirs ? { ...theirs, xid: theirs.xid ?? own.xid } : own
    await store.doc(blockPath(own.id)).set(serializeBlock(block, ord))
    known.set(own.id, isUntouched ? read : undefined)
    written.push(block)
  }
  const gone = [...known.keys()].filter(blockId => !isHere(blockId))
  await store.deleteDocs(gone.map(blockPath))
  for (const blockId of gone) known.delete(blockId)

  const newx = id !== cur && getCalendarStore().newx
  const figures = buildSessionSummary([...written, ...added], { title }, { newx })
  await writeSession(store, tree, { ...figures, name: title || defaultSessionName(cur), ...marks, id })
}

/** How long a save waits to hear of other devices. */
const LOOK_MS = 3000

/** As far as the device finds out soon: a save doesn't depend on the network. */
async function storedBlocks({ store, tree }: EditorHost, id: string): Promise<Block[]> {
  const blocks = store.doc(`${tree}/saved/${id}`).collection('blocks')
  const { docs } = await inTime(blocks.get(), LOOK_MS).catch(() => ({ docs: [] }))
  return normalizeBlocks(docs.map(doc => ({ id: doc.id, data: doc.data() })))
}

/** What stays of a summary when its session is saved again. The list may not have been read. */
async function keptOfSummary({ store, tree }: EditorHost, id: string) {
  const listed = getSessionStore().saved.find(session => session.id === id)
  const stored = listed
    ? undefined
    : await store
        .doc(`${tree}/saved/${id}`)
        .get()
        .catch(() => undefined)
  const { fav, ccol, tag, mo, src, extra, ts, te, hand } = listed ?? normalizeSessionSummary(stored?.data())
  return { fav, ccol, tag, mo, src, extra, ts, te, hand }
}
