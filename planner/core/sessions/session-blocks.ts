import { numberOf, recordOf } from '../base/stored.ts'
import { type Block, normalizeBlocks } from '../blocks/block.ts'
import { CloudError } from '../cloud/cloud-error.ts'
import { readToOpen } from '../cloud/patient-read.ts'
import type { CloudStore, CollectionSnapshot, DocHandle } from '../cloud/store.ts'

/**
 * All exercises of a saved session, in their order. If the device has only some of them, this waits for the server, and
 * fails with `velmar/offline-no-data` without an answer: a session that is opened incomplete could be saved like that.
 */
export async function loadSessionBlocks(
  store: CloudStore,
  tree: string,
  sessionId: string,
): Promise<Block[]> {
  return blocksOf((await readSessionBlocks(store, tree, sessionId)).docs)
}

export function blocksOf(docs: CollectionSnapshot['docs']): Block[] {
  return normalizeBlocks(docs.map(doc => ({ id: doc.id, data: doc.data() })))
}

/** The same as `loadSessionBlocks`, but returns the stored documents. */
export async function readSessionBlocks(
  store: CloudStore,
  tree: string,
  sessionId: string,
): Promise<CollectionSnapshot> {
  const session = store.doc(`${tree}/saved/${sessionId}`)
  const blocks = await session.collection('blocks').get()
  if (!blocks.fromCache || blocks.size >= (await countOf(session))) return blocks
  const answer = await blocks.late?.catch(() => undefined)
  if (!answer) throw new CloudError('velmar/offline-no-data')
  return answer
}

/** The same for a user who waits to see the exercises: after some seconds, the device's copy will do if it has them all. */
export function openSessionBlocks(
  store: CloudStore,
  tree: string,
  sessionId: string,
): Promise<CollectionSnapshot> {
  return readToOpen({
    get: () => readSessionBlocks(store, tree, sessionId),
    getFromCache: () => readKnownBlocks(store, tree, sessionId),
  })
}

/** The same from the device's copy alone. Fails unless the copy has all exercises. */
export async function readKnownBlocks(
  store: CloudStore,
  tree: string,
  sessionId: string,
): Promise<CollectionSnapshot> {
  const session = store.doc(`${tree}/saved/${sessionId}`)
  const blocks = await session.collection('blocks').getFromCache()
  if (blocks.size < (await countOf(session))) throw new CloudError('velmar/offline-no-data')
  return blocks
}

/** How many exercises the session was saved with: at least one, as no session is saved without any. */
async function countOf(session: DocHandle): Promise<number> {
  const summary = await session.getFromCache().catch(() => undefined)
  return numberOf(recordOf(summary?.data()).count) || 1
}
