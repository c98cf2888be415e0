import { getCalendarStore } from '../../../core/agenda/calendar-store.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, serializeBlock } from '../../../core/blocks/block.ts'
import { encodeCloudDoc } from '../../../core/cloud/encode.ts'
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
 * Writes the blocks and the summary of the session `id`. `known` holds the ids of its blocks that this editor has read
 * or written, and is kept up: only those are deleted, since the others have come from another device meanwhile.
 */
export async function writeSavedSession(
  host: EditorHost,
  { title, blocks, cur }: SessionEditorState,
  id: string,
  known: Set<string>,
): Promise<void> {
  const { store, tree } = host
  const blockPath = (blockId: string) => `${tree}/saved/${id}/blocks/${blockId}`
  const marks = id === cur ? await keptOfSummary(host, id) : { fav: false, ccol: '', tag: '' }

  for (const [ord, block] of blocks.entries()) {
    await store.doc(blockPath(block.id)).set(serializeBlock(block, ord))
    known.add(block.id)
  }
  const gone = [...known].filter(blockId => !blocks.some(block => block.id === blockId))
  await store.deleteDocs(gone.map(blockPath))
  for (const blockId of gone) known.delete(blockId)

  const figures = buildSessionSummary(blocks, { title }, { newx: id !== cur && getCalendarStore().newx })
  await writeSession(store, tree, { ...figures, name: title || defaultSessionName(cur), ...marks, id })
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
