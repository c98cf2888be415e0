import { failWithoutData } from './cloud-error.ts'
import { type CollectionAnswer, type CollectionOptions, createCollections } from './collections.ts'
import type { DbClient, DbDoc, DbReader, DbWrite, FoundDoc } from './db-client.ts'
import { decodeCloudDoc, lastSegment, normaliseDocPath } from './encode.ts'
import { createFollowing } from './following.ts'
import { createReading } from './reading.ts'
import { deviceIsOnline, LONGEST_WAIT_MS, MINUTE, SECOND } from './waiting-times.ts'
import { createWiping } from './wiping.ts'
import { createWriting, type WritingOptions } from './writing.ts'

export { LARGE_COLLECTIONS } from './collections.ts'
export type { FoundDoc } from './db-client.ts'

/**
 * The planner's one way to its data: documents and collections by path, each document read and written whole.
 * Reads prefer the server and fall back on the device's copy. Writes settle once they are in the device's queue, without
 * waiting for the server, and fail with `velmar/device-full` if the device has no room for them.
 * A table in `CONTRIBUTING.md` says which read to use for what.
 */
export interface CloudStore {
  doc(path: string): DocHandle
  /**
   * Replaces documents, and deletes those that come without content, in one step. If they are too large for one commit, they
   * are queued one by one, and the deletions last. Settles once all is queued.
   */
  writeDocs(writes: readonly DocWrite[]): Promise<void>
  /** Queues the deletion of many documents at once. Settles once it is queued. */
  deleteDocs(paths: readonly string[]): Promise<void>
  /** Deletes documents and waits for the server. Fails with `velmar/pending` if that is slow; the rest stays queued. */
  eraseDocs(paths: readonly string[]): Promise<void>
  /**
   * The same for all documents in these collections, even those that the device doesn't know. If the server can't list them,
   * the call fails and deletes nothing.
   */
  emptyCollections(paths: readonly string[]): Promise<void>
  /** Reports what other devices change in these documents and collections, until the returned function is called. */
  follow(paths: readonly string[]): () => void
  /** Follows everything over a new connection, after the device has slept, and reports what it has missed. */
  followAnew(): Promise<void>
  /** Whether the device's copy outlives the page. */
  persistent(): boolean
  /** Counts a change as unsaved until it settles. */
  hold<T>(change: Promise<T>): Promise<T>
  /** Whether a change would be lost if the page ended now. */
  isSaving(): boolean
  /** Whether changes still wait to be uploaded. */
  pendingWrites(): Promise<boolean>
  /** Waits until everything is uploaded; fails with `velmar/pending` when that takes longer. */
  flush(milliseconds?: number): Promise<void>
  /**
   * To be called at the start: asks the server for a document. If there is no answer within `patience` milliseconds, `get`
   * takes the device's copy, if there is one, until the server answers. Settles then, and returns whether old data may have
   * been shown.
   */
  hearServer(path: string, patience: number): Promise<boolean>
}

/** Like `DbWrite`, with the document as the planner sees it. */
export type DocWrite = DbWrite<object>

export interface DocHandle {
  readonly id: string
  readonly path: string
  /** Whether the device's copy is kept up to date while there is a connection, and has had time to catch up. */
  isFollowed(): boolean
  /** Fails with `velmar/offline-no-data` when neither the server nor the device's copy can answer. */
  get(): Promise<DocSnapshot>
  /** The same for what is to be changed and written back: it waits for the server even if `hearServer` had no answer. */
  getLatest(): Promise<DocSnapshot>
  /**
   * The server's answer, or for a followed document what it last reported. Without an answer, this fails with
   * `velmar/offline-no-data` after so many `milliseconds`, but not while data are still arriving.
   */
  getToldByServer(milliseconds?: number): Promise<DocSnapshot>
  /** The device's copy, at once, or `velmar/offline-no-data`. */
  getFromCache(): Promise<DocSnapshot>
  /** Replaces the whole document. Settles once that is queued; fails if the document is too large. */
  set(document: object | undefined): Promise<void>
  /**
   * Reads and writes on the server in one step, which is never queued. `change` may run twice; if it returns `undefined`,
   * nothing is written. Returns the new document with the stamp from before: a later read with this stamp is out of date.
   * Unless `isShown`, the write is reported to the page as if it were another device's.
   */
  transact(change: (document: unknown) => object | undefined, isShown?: boolean): Promise<DocSnapshot>
  delete(): Promise<void>
  collection(name: string): CollectionHandle
  /**
   * Finds the documents whose `field` has one of the `texts`, in collections of that name at any depth below this document.
   * Asks only the server (else `velmar/offline-no-data`), which may not know this device's latest changes yet.
   */
  findBelow(collection: string, field: string, texts: readonly string[]): Promise<FoundDoc[]>
}

export interface CollectionHandle {
  readonly path: string
  /** Whether the device has ever had all of it. */
  isKnown(): boolean
  doc(id: string): DocHandle
  get(): Promise<CollectionSnapshot>
  /** Like `getToldByServer` of a document. */
  getToldByServer(milliseconds?: number): Promise<CollectionSnapshot>
  /** The device's copy, at once. */
  getFromCache(): Promise<CollectionSnapshot>
  /** Fetches what the device's copy lacks of a collection that holds `size` documents; fails without the server. */
  complete(size: number): Promise<void>
  /** The ids of all documents that the server has in this collection. Fails if it doesn't answer. */
  idsFromServer(): Promise<string[]>
}

export interface DocSnapshot {
  readonly id: string
  readonly exists: boolean
  /** When the server stored the document, in milliseconds; 0 if it hasn't yet, or if there is no document. */
  readonly stamp: number
  /** The device's copy answered; the server may know better. */
  readonly fromCache: boolean
  data(): unknown
}

/** Whether this device has never had all of a large collection; "arriving" while that is being downloaded. */
export type Unread = boolean | 'arriving'

export interface CollectionSnapshot {
  readonly docs: readonly DocSnapshot[]
  readonly size: number
  /** The device's copy answered: it holds what was read before, and so perhaps only a part. */
  readonly fromCache: boolean
  /** What it holds isn't known: this device has never had the server's answer, or not all of it yet. */
  readonly isUnread?: Unread
  /** The server's answer, when it was too slow to wait for and is still on its way. Fails once nothing is arriving. */
  readonly late?: Promise<CollectionSnapshot>
}

export interface CloudStoreOptions extends CollectionOptions, WritingOptions {
  isOnline?: () => boolean
}

export function createCloudStore(client: DbClient, options: CloudStoreOptions = {}): CloudStore {
  const reading = createReading(client, options.isOnline ?? deviceIsOnline)
  const collections = createCollections(client, reading, options)
  const following = createFollowing(client, collections)
  const writing = createWriting(client, following, reading, options)
  const wiping = createWiping(client, reading, writing)

  async function readDoc(path: string, patience?: Promise<void>): Promise<DocSnapshot> {
    // Reads from the server go through `following`, which gets followed documents from memory.
    const ask = (reader: DbReader) => (reader === client.server ? following : reader).doc(path)
    const { value, fromCache } = await reading.read(ask, patience).catch(failWithoutData)
    return snapshotOf(value, fromCache)
  }

  function docHandle(path: string): DocHandle {
    return {
      id: lastSegment(path),
      path,
      isFollowed: () => following.isCaughtUp(path),
      get: () => readDoc(path, reading.patienceToShow()),
      getLatest: () => readDoc(path, reading.patienceToSave()),
      getToldByServer: async (milliseconds = 10 * SECOND) =>
        snapshotOf(await reading.readServer(reader => reader.doc(path), milliseconds)),
      getFromCache: async () => snapshotOf(await client.cache.doc(path).catch(failWithoutData), true),
      set: (document = {}) => writing.writeDocs([[path, document]]),
      transact: async (change, isShown) => snapshotOf(await writing.transact(path, change, isShown)),
      delete: () => writing.deleteDocs([path]),
      collection: name => collectionHandle(`${path}/${normaliseDocPath(name)}`),
      findBelow: (...what) => reading.readServer(() => client.findBelow(path, ...what), LONGEST_WAIT_MS),
    }
  }

  function collectionHandle(path: string): CollectionHandle {
    return {
      path,
      isKnown: () => collections.isKnown(path),
      doc: id => docHandle(`${path}/${normaliseDocPath(id)}`),
      get: async () => collectionOf(await collections.read(path)),
      getToldByServer: async (milliseconds = MINUTE) => {
        const docs = await reading.readServer(reader => reader.collection(path), milliseconds)
        collections.noteFullRead(path, docs)
        return collectionOf({ value: docs, fromCache: false })
      },
      getFromCache: async () => collectionOf({ value: await client.cache.collection(path), fromCache: true }),
      complete: size => collections.complete(path, size),
      idsFromServer: () => wiping.readIds(path),
    }
  }

  return {
    doc: path => docHandle(normaliseDocPath(path)),
    writeDocs: writing.writeDocs,
    deleteDocs: writing.deleteDocs,
    eraseDocs: wiping.eraseDocs,
    emptyCollections: wiping.emptyCollections,
    follow: following.follow,
    followAnew: following.followAnew,
    persistent: () => client.persistent(),
    hold: writing.hold,
    isSaving: writing.isSaving,
    // The client can't say what waits, only when everything is uploaded. If nothing waits, it says so well within 400 ms.
    pendingWrites: async () => !(await writing.isUploaded(400)),
    flush: writing.flush,
    hearServer: reading.hearServer,
  }
}

function snapshotOf({ id, stored, stamp }: Omit<DbDoc, 'pending'>, fromCache = false): DocSnapshot {
  const document = decodeCloudDoc(stored)
  return { id, exists: document !== undefined, stamp, fromCache, data: () => document }
}

function collectionOf({ value, fromCache, isUnread, late }: CollectionAnswer): CollectionSnapshot {
  const whole = late?.then(value => collectionOf({ value, fromCache: false }))
  // Callers that don't need `late` never await it: its failure must not count as unhandled.
  whole?.catch(() => {})
  const docs = value.map(doc => snapshotOf(doc, fromCache))
  return { docs, size: docs.length, fromCache, isUnread, late: whole }
}
