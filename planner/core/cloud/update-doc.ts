import { sleep } from '../base/pace.ts'
import { codeOf } from './cloud-error.ts'
import type { CloudStore, DocHandle, DocSnapshot, DocWrite } from './store.ts'

/** The last change of each document that is still under way. */
const underWay = new Map<string, Promise<unknown>>()

/** What to show of a document, by its path, once none of the changes made on the screen is under way any more. */
const standing = new Map<string, { document: object | undefined; changes: number }>()

/**
 * Changes a document that several screens and devices write: reads it anew, changes that and writes it whole, one
 * change after the other. `change` gets `undefined` for a missing document, and is told whether it was read from the
 * device's copy; it writes nothing by returning `undefined`. A document that can't be read is not written.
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
  /** This device knows of no such document: it is written even if the server can't be asked. */
  readonly isNew?: boolean
  /** The server has just been asked, or has left that without an answer: the device's copy will do. */
  readonly isAsked?: boolean
  /** Other data are deleted once this is written: if the server would refuse the write, it must do so now. */
  readonly isVital?: boolean
  /** The write is refused if another device has deleted the document before it is uploaded. */
  readonly mustExist?: boolean
  /** What belongs to it, and is written in the same step. */
  readonly parts?: readonly DocWrite[]
}

const nothingStored: Pick<DocSnapshot, 'data' | 'fromCache'> = { data: () => undefined, fromCache: true }

/** A document on the screen: as the user saw it, and what they made of it. */
export interface Edited<T> extends HowToUpdate {
  readonly seen: T
  readonly made: T
  /** Shows the document, or `undefined` if it is gone by now. Until the change is `written`, reads don't know it. */
  show(document: T | undefined, written?: Promise<unknown>): void
}

/**
 * The same for a document on the screen. What the user made of it shows at once, and then what was written: `change`
 * must make the same change to the document as it is stored by then. If it can't be written, the screen goes back.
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

/** Reads a document to show it, once changes made here are written: without them, the answer would undo them on screen. */
export async function readToShow(store: CloudStore, path: string): Promise<DocSnapshot> {
  await changesMade(path)
  return store.doc(path).get()
}

/** Settles once all changes of the document that have begun by now are done. */
export async function changesMade(path: string): Promise<void> {
  await underWay.get(path)?.catch(() => {})
}

/** Whether changes of the document are under way: showing what was written last would undo them on the screen. */
export function isChanging(path: string): boolean {
  return underWay.has(path)
}

/** Enough for a server that answers at all. */
const LAST_WAIT_MS = 500

/** While connected, followed documents are answered at once. If not, this is enough for a slow connection to begin anew. */
const FOLLOWED_WAIT_MS = 2500

/**
 * Reads what a change builds on. The page may end before a slow server answers: once the page is hidden, or the server
 * has been silent for a while, the device's copy will do.
 */
export async function readToChange(doc: DocHandle, isVital = false): Promise<DocSnapshot> {
  const answer = isVital ? askThenRead(doc) : doc.getLatest()
  const end = new AbortController()
  const copy = Promise.race([pageIsLeft(end.signal).then(() => lastAnswer(doc)), lineIsSilent(doc)])
    .then(() => doc.getFromCache())
    .catch(() => answer)
  return Promise.race([answer, copy]).finally(() => end.abort())
}

/** Gives the server a last moment. Not for followed documents: their copy is as good, and some pages end at once. */
async function lastAnswer(doc: DocHandle): Promise<void> {
  if (!doc.isFollowed()) await sleep(LAST_WAIT_MS)
}

async function lineIsSilent(doc: DocHandle): Promise<void> {
  await sleep(FOLLOWED_WAIT_MS)
  // The copy of a document that isn't followed may be old: the answer is waited for.
  if (!doc.isFollowed()) await new Promise(() => {})
}

/** Only a transaction asks the server for what is followed, too. If it gets no answer, the server isn't asked again. */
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
