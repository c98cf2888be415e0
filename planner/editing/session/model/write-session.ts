import { getCalendarStore } from '../../../core/agenda/calendar-store.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { numberOf, recordOf } from '../../../core/base/stored.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, serializeBlock } from '../../../core/blocks/block.ts'
import { encodeCloudDoc } from '../../../core/cloud/encode.ts'
import { saveBlockAsExercise } from '../../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import { blocksOf } from '../../../core/sessions/session-blocks.ts'
import { getSessionStore, writeSession } from '../../../core/sessions/session-store.ts'
import { buildSessionSummary, normalizeSessionSummary } from '../../../core/sessions/session-summary.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { placesInOrder } from './block-places.ts'
import type { SaveIds } from './save-ids.ts'
import { defaultSessionName } from './session-names.ts'
import type { SessionEditorState } from './session-state.ts'

/** Stands in for what a save adds to a block: its link, and a number after its name. */
const SAVE_ADDITIONS = { xid: 'x'.repeat(32) }

/** Throws when the cloud would refuse a block: that must be known before half a session is written. */
export function assertStorable(blocks: readonly Block[]): void {
  for (const [ord, block] of blocks.entries())
    encodeCloudDoc({ ...serializeBlock(block, ord), ...SAVE_ADDITIONS })
}

/** Saves the filled blocks that aren't in the library yet as its exercises, and returns all with their links. */
export async function linkNewExercises(
  { store, tree }: EditorHost,
  blocks: readonly Block[],
  sessionId: string,
  ids: SaveIds,
): Promise<Block[]> {
  const linked: Block[] = []
  for (const block of blocks) {
    if (block.xid || !isFilled(block)) {
      linked.push(block)
      continue
    }
    const xid = ids.get(block.id)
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

/** The blocks of a session as this editor has last read or written them, by their ids. */
export type KnownBlocks = Map<string, Block>

/**
 * Writes what was changed, added, moved or linked of the blocks of the session `id`, then its summary, and keeps `known`
 * up. Another device may have saved the session meanwhile: the blocks that it has added stay, and so do its changes to
 * blocks that weren't changed here.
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
      : [{ fav: false, ccol: '', tag: '' }, nothingStored]
  const added = [...stored.blocks.values()].flatMap(({ block }) =>
    known.has(block.id) || isHere(block.id) ? [] : [block],
  )
  const places = placesInOrder(blocks.map(block => stored.blocks.get(block.id)?.ord))
  const written: Block[] = []

  async function write(own: Block, ord: number): Promise<void> {
    const read = known.get(own.id)
    const theirs = stored.blocks.get(own.id)
    // A link to the library is the save's doing, not the coach's.
    const isUntouched = !!read && sameJson({ ...own, xid: read.xid }, read)
    const block = isUntouched && theirs ? { ...theirs.block, xid: theirs.block.xid ?? own.xid } : own
    written.push(block)
    const isStored = theirs?.ord === ord && sameJson(theirs.block, block)
    // The device may have lost its copy of what the cloud still has.
    const isOnlyThere = !theirs && !stored.isAnswered && isUntouched
    if (!isStored && !isOnlyThere) await store.doc(blockPath(own.id)).set(serializeBlock(block, ord))
    known.set(own.id, own)
  }

  await Promise.all(blocks.map((own, at) => write(own, places[at]!)))
  const gone = [...known.keys()].filter(blockId => !isHere(blockId))
  await store.deleteDocs(gone.map(blockPath))
  for (const blockId of gone) known.delete(blockId)

  const newx = id !== cur && getCalendarStore().newx
  const figures = buildSessionSummary([...written, ...added], { title }, { newx })
  await writeSession(store, tree, { ...figures, name: title || defaultSessionName(cur), ...marks, id })
}

interface StoredBlocks {
  readonly blocks: ReadonlyMap<string, { readonly block: Block; readonly ord: number }>
  /** By the server; else the device's copy had to do. */
  readonly isAnswered: boolean
}

const nothingStored: StoredBlocks = { blocks: new Map(), isAnswered: true }

/** How long a save waits to hear of other devices. */
const LOOK_MS = 3000

/** As far as the device finds out soon: a save doesn't depend on the network. */
async function storedBlocks({ store, tree }: EditorHost, id: string): Promise<StoredBlocks> {
  const blocks = store.doc(`${tree}/saved/${id}`).collection('blocks')
  const { docs, fromCache } = await blocks.getFromServer(LOOK_MS).catch(() => blocks.getFromCache())
  const ords = new Map(docs.map(doc => [doc.id, numberOf(recordOf(doc.data()).ord)]))
  const stored = blocksOf(docs).map(block => [block.id, { block, ord: ords.get(block.id)! }] as const)
  return { blocks: new Map(stored), isAnswered: !fromCache }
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
