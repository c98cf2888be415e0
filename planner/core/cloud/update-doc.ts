import { sleep } from '../base/pace.ts'
import { codeOf } from './cloud-error.ts'
import type { CloudStore, DocHandle, DocSnapshot, DocWrite } from './store.ts'

/** By path: the last change of a document, until it is written. The next change waits for it. */
const underWay = new Map<string, Promise<unknown>>()

/** By path: what the screen shows of a document once all its `changes` have been written, or have failed. */
const outcomes = new Map<string, { document: object | undefined; changes: number }>()

/**
 * Changes a document that several screens and devices write: reads it anew, and writes what `change` makes of it. Changes
 * of the same document wait for each other. `change` gets `undefined` if the document doesn't exist; if it returns
 * `undefined`, nothing is written. A document that can't be read isn't written either: the call fails.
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
    const outcome = outcomes.get(path)
    if (outcome) outcome.document = next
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
  /** This device knows of no such document: it is written even if neither the server nor the device's copy answers. */
  readonly isNew?: boolean
  /** The change is based on the device's copy: the server has just been asked for the document, or hasn't answered. */
  readonly isAsked?: boolean
  /** Set it if other data are deleted after this write: the server itself is then asked first, and can refuse in time. */
  readonly isVital?: boolean
  /** The write is refused if another device has deleted the document before it is uploaded. */
  readonly mustExist?: boolean
  /** Other documents that are written or deleted in the same step. */
  readonly parts?: readonly DocWrite[]
}

const nothingStored: Pick<DocSnapshot, 'data' | 'fromCache'> = { data: () => undefined, fromCache: true }

/** A change of a document on the screen: what the user saw, and what they made of it. */
export interface Edited<T> extends HowToUpdate {
  readonly seen: T
  readonly made: T
  /** Shows the document, or removes it if it is `undefined`. Until `written` settles, what is read may lack the change. */
  show(document: T | undefined, written?: Promise<unknown>): void
}

/**
 * Like `updateDoc`, for a document on the screen. Shows what the user made of it at once, and later what was written:
 * `change` makes the same change to the stored document. If that fails, the screen shows the former document again.
 */
export async function updateShown<T extends object>(
  store: CloudStore,
  path: string,
  { seen, made, show, ...how }: Edited<T>,
  change: (document: unknown) => T | undefined,
): Promise<void> {
  const outcome = outcomes.get(path) ?? { document: seen, changes: 0 }
  outcomes.set(path, outcome)
  outcome.changes++
  const written = updateDoc(store, path, change, how)
  show(made, written)
  try {
    outcome.document = await written
  } finally {
    outcome.changes--
    if (!outcome.changes) {
      outcomes.delete(path)
      show(outcome.document as T | undefined)
    }
  }
}

/** Reads a document to show it. Waits for this device's changes first: an answer without them would undo them on screen. */
export async function readToShow(store: CloudStore, path: string): Promise<DocSnapshot> {
  await changesMade(path)
  return store.doc(path).get()
}

/** Settles once the changes of the document that are under way have been written, or have failed. */
export async function changesMade(path: string): Promise<void> {
  await underWay.get(path)?.catch(() => {})
}

/** Whether changes of the document are still being written: showing the stored document would undo them on screen. */
export function isChanging(path: string): boolean {
  return underWay.has(path)
}

/** How long a hidden page still waits for the server: enough if it answers at all. */
const LAST_WAIT_MS = 500

/** How long to wait for a followed document. It comes at once while connected; else this is enough to connect again. */
const FOLLOWED_WAIT_MS = 2500

/**
 * Reads the document that is to be changed. Takes the device's copy if the server has been silent for a while, or once the
 * page is hidden: it may end before a slow server answers.
 */
export async function readToChange(doc: DocHandle, isVital = false): Promise<DocSnapshot> {
  const answer = isVital ? askThenRead(doc) : doc.getLatest()
  const end = new AbortController()
  const copy = Promise.race([untilPageHidden(end.signal).then(() => lastAnswer(doc)), untilServerSilent(doc)])
    .then(() => doc.getFromCache())
    .catch(() => answer)
  return Promise.race([answer, copy]).finally(() => end.abort())
}

/** Gives the server a last moment to answer. A followed document needs none: its copy is as good, and the page may end. */
async function lastAnswer(doc: DocHandle): Promise<void> {
  if (!doc.isFollowed()) await sleep(LAST_WAIT_MS)
}

async function untilServerSilent(doc: DocHandle): Promise<void> {
  await sleep(FOLLOWED_WAIT_MS)
  // The copy of a document that isn't followed may be old. This never settles then, so that the answer is waited for.
  if (!doc.isFollowed()) await new Promise(() => {})
}

/** Asks the server itself: for a followed document, only a transaction does. Without an answer it isn't asked again. */
async function askThenRead(doc: DocHandle): Promise<DocSnapshot> {
  try {
    await doc.transact(() => undefined)
  } catch (error) {
    if (codeOf(error) !== 'velmar/offline-no-data') throw error
    return doc.getFromCache()
  }
  return doc.getLatest()
}

function untilPageHidden(signal: AbortSignal): Promise<void> {
  return new Promise(resolve => {
    const look = () => {
      if (globalThis.document?.hidden) resolve()
    }
    look()
    globalThis.document?.addEventListener('visibilitychange', look, { signal })
  })
}
