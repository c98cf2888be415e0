import { sleep } from '../base/pace.ts'
import { codeOf } from './cloud-error.ts'
import type { CloudStore, DocHandle, DocSnapshot, DocWrite } from './store.ts'

/** The last change of each document that is still under way. */
const underWay = new Map<string, Promise<unknown>>()

/** What to show of a document, by its path, once none of the changes made on the screen is under way any more. */
const standing = new Map<string, { document: object | undefined; changes: number }>()

/**
 * Changes a document that several screens and devices write: reads it anew, changes that and writes it whole, one
 * change after the other. `change` gets `undefined` for a missing document, and hears whether the device's copy had to
 * do; it writes nothing by answering `undefined`. A document that can't be read is not written.
 */
export function updateDoc<T extends object>(
  store: CloudStore,
  path: string,
  change: (document: unknown, fromCache: boolean) => T | undefined,
  { isNew, isAsked, isVital, mustExist, parts = [] }: HowToUpdate = {},
): Promise<T | undefined> {
  const doc = store.doc(path)
  const read = () =>
    isAsked ? doc.getFromCache().catch(() => readToChange(doc)) : readToChange(doc, isVital)
  const update = async () => {
    const stored = await read().catch(error => {
      if (isNew && codeOf(error) === 'velmar/offline-no-data') return nothingStored
      throw error
    })
    const next = change(stored.data(), stored.fromCache)
    if (!next) return undefined
    await store.writeDocs([...parts, [path, next, mustExist]])
    const stands = standing.get(path)
    if (stands) stands.document = next
    return next
  }
  const turn = store.hold((underWay.get(path) ?? Promise.resolve()).then(update, update))
  underWay.set(path, turn)
  const end = () => {
    if (underWay.get(path) === turn) underWay.delete(path)
  }
  turn.then(end, end)
  return turn
}

export interface HowToUpdate {
  /** As far as this device knows there is no such document: it is written even if nobody can be asked. */
  readonly isNew?: boolean
  /** The server has just been asked, or has left that without an answer: the device's copy will do. */
  readonly isAsked?: boolean
  /** Other data go once it is written: a server that would refuse it is to do so now. */
  readonly isVital?: boolean
  /** It is refused where others have deleted the document before it is uploaded. */
  readonly mustExist?: boolean
  /** What belongs to it, and is written in the same step. */
  readonly parts?: readonly DocWrite[]
}

const nothingStored: Pick<DocSnapshot, 'data' | 'fromCache'> = { data: () => undefined, fromCache: true }

/** What somebody has on the screen of a document, and has changed. */
export interface Edited<T> extends HowToUpdate {
  readonly seen: T
  readonly made: T
  /** A document that is gone by now has nothing to show. Reads don't know it until it is `written`. */
  show(document: T | undefined, written?: Promise<unknown>): void
}

/**
 * The same for a document on the screen. What was made of it shows at once, and then what was written: `change` is to
 * make the same of the document as it is stored by then. What can't be written goes back.
 */
export async function updateShown<T extends object>(
  store: CloudStore,
  path: string,
  { seen, made, show, ...how }: Edited<T>,
  change: (document: unknown) => T | undefined,
): Promise<void> {
  const stands = standing.get(path) ?? { document: seen, changes: 0 }
  standing.set(path, stands)
  stands.changes++
  const written = updateDoc(store, path, change, how)
  show(made, written)
  try {
    stands.document = await written
  } finally {
    stands.changes--
    if (!stands.changes) {
      standing.delete(path)
      show(stands.document as T | undefined)
    }
  }
}

/** Reads a document to show it: what is still being changed of it here would be undone on the screen. */
export async function readToShow(store: CloudStore, path: string): Promise<DocSnapshot> {
  await changesMade(path)
  return store.doc(path).get()
}

/** Settles once no change of the document is under way any more that was begun before. */
export async function changesMade(path: string): Promise<void> {
  await underWay.get(path)?.catch(() => {})
}

/** Whether more changes of the document wait: to show what was written last would undo them on the screen. */
export function isChanging(path: string): boolean {
  return underWay.has(path)
}

/** Enough for a server that answers at all. */
const LAST_WAIT_MS = 500

/** What is followed is known at once as long as the line lives: enough for a slow one that begins anew. */
const FOLLOWED_WAIT_MS = 2500

/**
 * Reads what a change builds on. Its page may end before a slow server answers: once that is put away, or the line
 * silent, the change builds on the device's copy.
 */
export async function readToChange(doc: DocHandle, isVital = false): Promise<DocSnapshot> {
  const answer = isVital ? askThenRead(doc) : doc.getLatest()
  const end = new AbortController()
  const copy = Promise.race([pageIsLeft(end.signal).then(() => lastAnswer(doc)), lineIsSilent(doc)])
    .then(() => doc.getFromCache())
    .catch(() => answer)
  return Promise.race([answer, copy]).finally(() => end.abort())
}

/** The copy of what is followed is as good, but for deletions: some pages live no longer than this moment. */
async function lastAnswer(doc: DocHandle): Promise<void> {
  if (!doc.isFollowed()) await sleep(LAST_WAIT_MS)
}

async function lineIsSilent(doc: DocHandle): Promise<void> {
  await sleep(FOLLOWED_WAIT_MS)
  // Of the others the copy may be old.
  if (!doc.isFollowed()) await new Promise(() => {})
}

/** What is followed is read from memory, but for transactions. A server that leaves that one unanswered isn't asked again. */
async function askThenRead(doc: DocHandle): Promise<DocSnapshot> {
  try {
    await doc.transact(() => undefined)
  } catch (error) {
    if (codeOf(error) !== 'velmar/offline-no-data') throw error
    return doc.getFromCache()
  }
  return doc.getLatest()
}

function pageIsLeft(signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    const look = () => {
      if (globalThis.document?.hidden) resolve()
    }
    look()
    globalThis.document?.addEventListener('visibilitychange', look, { signal })
  })
}
