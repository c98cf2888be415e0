import { eachOf } from '../base/pace.ts'
import { CloudError, codeOf } from './cloud-error.ts'
import type { DbClient, DbDoc, DbReader } from './db-client.ts'
import { decodeCloudDoc, encodeCloudDoc, lastSegment, MAX_DOC_BYTES, normaliseDocPath } from './encode.ts'

/**
 * The planner's one way to its data: documents and collections by path, each document read and written whole.
 * Reads prefer the server and fall back on the device's copy; writes are queued and never waited for.
 */
export interface CloudStore {
  doc(path: string): DocHandle
  /** Queues the deletion of many documents at once. */
  deleteDocs(paths: readonly string[]): Promise<void>
  /**
   * Deletes everything in many collections that the device knows little of. Unless the server says what there is, the
   * call fails and nothing is deleted.
   */
  emptyCollections(paths: readonly string[]): Promise<void>
  /** Whether the device's copy outlives the page. */
  persistent(): boolean
  /** Whether writes still wait to be uploaded. */
  pendingWrites(): Promise<boolean>
  /** Waits until everything is uploaded; fails with `velmar/pending` when that takes longer. */
  flush(milliseconds?: number): Promise<void>
}

export interface DocHandle {
  readonly id: string
  readonly path: string
  /** Fails with `velmar/offline-no-data` when neither the server nor the device's copy can answer. */
  get(): Promise<DocSnapshot>
  /** The server's own answer, or `velmar/offline-no-data`. */
  getFromServer(milliseconds?: number): Promise<DocSnapshot>
  /** The device's copy, at once, or `velmar/offline-no-data`. */
  getFromCache(): Promise<DocSnapshot>
  /** Replaces the whole document. Settles once the write is queued; a document too large never is. */
  set(document: object | undefined): Promise<void>
  delete(): Promise<void>
  collection(name: string): CollectionHandle
}

export interface CollectionHandle {
  readonly path: string
  doc(id: string): DocHandle
  get(): Promise<CollectionSnapshot>
  /** The server's own answer, or `velmar/offline-no-data`. */
  getFromServer(milliseconds?: number): Promise<CollectionSnapshot>
  /** The server's own answer, or `velmar/offline-no-data`: which documents there are, without their content. */
  idsFromServer(): Promise<string[]>
}

export interface DocSnapshot {
  readonly id: string
  readonly exists: boolean
  /** The device's copy answered; the server may know better. */
  readonly fromCache: boolean
  data(): unknown
}

export interface CollectionSnapshot {
  readonly docs: readonly DocSnapshot[]
  readonly size: number
  /** The device's copy answered: it holds what was read before, and so perhaps only a part. */
  readonly fromCache: boolean
  /** The server's answer, when it was too slow to wait for and is still on its way. */
  readonly late?: Promise<CollectionSnapshot>
}

export interface CloudStoreOptions {
  maxBytes?: number
  /** How long the server may take before the device's copy answers. */
  timeoutMs?: number
  isOnline?: () => boolean
  /** A queued write or deletion was refused. */
  onWriteError?: (error: unknown, path: string) => void
  /** Names of collections so large that they are read in full once a day, and else only what changed. */
  incrementalCollections?: readonly string[]
  /** The server knows something else of a collection than the last read said. */
  onChanged?: (collection: string) => void
  /** Observes what is read from the server. */
  onRead?: (kind: 'full' | 'incr' | 'count', collection: string, documents: number) => void
  /** Age at which an incremental collection is read in full again. */
  fullSyncMs?: number
  /** Least time between two checks of a collection. */
  refreshMs?: number
  /** Where the times of the full reads are kept; without one, every read is a full one. */
  storage?: Pick<Storage, 'getItem' | 'setItem'> | null
}

export const SYNC_KEY_PREFIX = 'velmar-sync-'

/** Sessions and exercises: hundreds of documents with pictures. */
export const LARGE_COLLECTIONS: readonly string[] = ['saved', 'ex']

const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE

export function createCloudStore(client: DbClient, options: CloudStoreOptions = {}): CloudStore {
  const {
    maxBytes = MAX_DOC_BYTES,
    timeoutMs = 8 * SECOND,
    isOnline = deviceIsOnline,
    onWriteError,
    incrementalCollections = [],
    onChanged,
    onRead,
    fullSyncMs = DAY,
    refreshMs = 2 * MINUTE,
    storage = deviceStorage(),
  } = options
  /** When each incremental collection was last compared with the server. */
  const checkedAt = new Map<string, number>()

  const isIncremental = (path: string) => incrementalCollections.includes(lastSegment(path))

  /** The server's answer if it comes in time, else the device's copy. */
  async function read<T>(ask: (reader: DbReader) => Promise<T>): Promise<Answer<T>> {
    if (!isOnline()) return { value: await ask(client.cache), fromCache: true }
    const server = ask(client.server)
    try {
      return { value: await inTime(server, timeoutMs), fromCache: false }
    } catch (error) {
      if (codeOf(error) === 'unavailable') return { value: await ask(client.cache), fromCache: true }
      if (codeOf(error) !== 'velmar/timeout') throw error
      return { value: await ask(client.cache), fromCache: true, late: server }
    }
  }

  /** The server's own answer or none. */
  async function readServer<T>(ask: (reader: DbReader) => Promise<T>, milliseconds: number): Promise<T> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    return inTime(ask(client.server), milliseconds).catch(withoutData)
  }

  async function readDoc(path: string): Promise<DocSnapshot> {
    const { value, fromCache } = await read(reader => reader.doc(path)).catch(withoutData)
    return snapshotOf(value, fromCache)
  }

  async function readCollection(path: string): Promise<CollectionSnapshot> {
    const { value, fromCache, late } = await read(reader => reader.collection(path))
    if (!fromCache) noteFullRead(path, value)
    const answer = collectionOf(value, fromCache)
    if (!late) return answer
    return { ...answer, late: followLate(path, value, late) }
  }

  function followLate(path: string, told: readonly DbDoc[], late: Promise<DbDoc[]>) {
    const answer = late.then(docs => {
      noteFullRead(path, docs)
      if (versionOf(docs) !== versionOf(told)) onChanged?.(path)
      return collectionOf(docs, false)
    })
    // Whoever needs it hears of a failure; the others have the device's copy.
    answer.catch(() => {})
    return answer
  }

  function noteFullRead(path: string, docs: readonly DbDoc[]): void {
    onRead?.('full', path, docs.length)
    if (!isIncremental(path)) return
    checkedAt.set(path, Date.now())
    try {
      storage?.setItem(SYNC_KEY_PREFIX + path, String(Date.now()))
    } catch {
      // A full or closed storage: the next read is a full one again.
    }
  }

  function lastFullRead(path: string): number {
    try {
      return Number(storage?.getItem(SYNC_KEY_PREFIX + path)) || 0
    } catch {
      return 0
    }
  }

  /** What the device knows, with a look at the server behind the screens. */
  async function readIncrementally(path: string): Promise<CollectionSnapshot> {
    const synced = lastFullRead(path)
    if (!isOnline() || !synced || ageOf(synced) > fullSyncMs) return readCollection(path)
    const known = await client.cache.collection(path).catch(() => [])
    // Nothing but one's own new documents: the copy is gone, however recent the last full read.
    if (known.every(doc => doc.pending)) return readCollection(path)

    if (ageOf(checkedAt.get(path) ?? 0) >= refreshMs) {
      checkedAt.set(path, Date.now())
      lookForChanges(path, known).catch(() => checkedAt.delete(path))
    }
    return collectionOf(known, true)
  }

  async function lookForChanges(path: string, known: readonly DbDoc[]): Promise<void> {
    const newest = known.reduce((latest, doc) => Math.max(latest, doc.stamp), 0)
    const ids = new Set(known.map(doc => doc.id))
    const recent = await inTime(client.stampedSince(path, newest), timeoutMs)
    onRead?.('incr', path, recent.length)
    let changed = recent.some(doc => doc.stamp > newest || !ids.has(doc.id))

    // A deletion elsewhere shows only in the number. Writes made here meanwhile may count on one side, so that a
    // difference is looked at twice.
    for (const { id } of recent) ids.add(id)
    if (
      (await countOnServer(path)) !== ids.size &&
      (await countOnServer(path)) !== (await client.cache.collection(path)).length
    ) {
      const all = await inTime(client.server.collection(path), timeoutMs)
      onRead?.('full', path, all.length)
      changed = true
    }
    if (changed) onChanged?.(path)
  }

  async function countOnServer(path: string): Promise<number> {
    await inTime(client.uploaded(), timeoutMs)
    const count = await inTime(client.count(path), timeoutMs)
    onRead?.('count', path, 1)
    return count
  }

  async function deleteDocs(paths: readonly string[]): Promise<void> {
    if (!paths.length) return
    client.delete(paths.map(normaliseDocPath)).catch(error => reportRefusal(error, paths[0]!))
  }

  async function readIds(path: string): Promise<string[]> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    // What was just written here counts too.
    await flush(MINUTE)
    return inTime(client.ids(path), MINUTE).catch(withoutData)
  }

  /** The queue is slow with thousands of documents: it takes only those that the device has a copy of. */
  async function emptyCollections(paths: readonly string[]): Promise<void> {
    const copied: string[] = []
    const others: string[] = []
    await eachOf(paths.map(normaliseDocPath), 16, async path => {
      const copies = new Set((await client.cache.collection(path)).map(doc => doc.id))
      for (const id of await readIds(path)) (copies.has(id) ? copied : others).push(`${path}/${id}`)
    })
    // Once begun, it is brought to its end: what the server doesn't take now waits with the other writes.
    const left = await inTime(client.erase(others), MINUTE).then(
      () => [],
      () => others,
    )
    await deleteDocs([...copied, ...left])
  }

  function reportRefusal(error: unknown, path: string): void {
    try {
      onWriteError?.(error, path)
    } catch {
      // Whoever listens has its own failures.
    }
  }

  function docHandle(path: string): DocHandle {
    return {
      id: lastSegment(path),
      path,
      get: () => readDoc(path),
      getFromServer: async (milliseconds = 10 * SECOND) =>
        snapshotOf(await readServer(reader => reader.doc(path), milliseconds), false),
      getFromCache: async () => snapshotOf(await client.cache.doc(path).catch(withoutData), true),
      async set(document) {
        client.set(path, encodeCloudDoc(document, maxBytes)).catch(error => reportRefusal(error, path))
      },
      delete: () => deleteDocs([path]),
      collection: name => collectionHandle(`${path}/${normaliseDocPath(name)}`),
    }
  }

  function collectionHandle(path: string): CollectionHandle {
    return {
      path,
      doc: id => docHandle(`${path}/${normaliseDocPath(id)}`),
      get: () => (isIncremental(path) ? readIncrementally(path) : readCollection(path)),
      // A collection of pictures may take a while on a slow line.
      getFromServer: async (milliseconds = MINUTE) => {
        const docs = await readServer(reader => reader.collection(path), milliseconds)
        noteFullRead(path, docs)
        return collectionOf(docs, false)
      },
      idsFromServer: () => readIds(path),
    }
  }

  async function flush(milliseconds = 15 * SECOND): Promise<void> {
    if (!(await isUploaded(milliseconds))) throw new CloudError('velmar/pending')
  }

  const isUploaded = (milliseconds: number) =>
    inTime(client.uploaded(), milliseconds).then(
      () => true,
      () => false,
    )

  return {
    doc: path => docHandle(normaliseDocPath(path)),
    deleteDocs,
    emptyCollections,
    persistent: () => client.persistent,
    pendingWrites: async () => !(await isUploaded(400)),
    flush,
  }
}

interface Answer<T> {
  value: T
  fromCache: boolean
  late?: Promise<T>
}

function snapshotOf({ id, stored }: DbDoc, fromCache: boolean): DocSnapshot {
  const document = decodeCloudDoc(stored)
  return { id, exists: document !== undefined, fromCache, data: () => document }
}

function collectionOf(docs: readonly DbDoc[], fromCache: boolean): CollectionSnapshot {
  return { docs: docs.map(doc => snapshotOf(doc, fromCache)), size: docs.length, fromCache }
}

/** Equal for equal documents. */
function versionOf(docs: readonly DbDoc[]): string {
  return docs
    .map(doc => `${doc.id} ${doc.stamp}`)
    .sort()
    .join('\n')
}

/** In milliseconds. What lies ahead was noted by a clock that has been set back since, and says nothing. */
function ageOf(time: number): number {
  const age = Date.now() - time
  return age < 0 ? Number.POSITIVE_INFINITY : age
}

async function inTime<T>(answer: Promise<T>, milliseconds: number): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new CloudError('velmar/timeout')), milliseconds)
  })
  try {
    return await Promise.race([answer, tooLate])
  } finally {
    clearTimeout(timer)
  }
}

/** Nobody could be asked: said in the planner's own words. */
function withoutData(error: unknown): never {
  const isUnreachable = ['unavailable', 'velmar/timeout'].includes(codeOf(error))
  throw isUnreachable ? new CloudError('velmar/offline-no-data') : error
}

function deviceIsOnline(): boolean {
  return globalThis.navigator?.onLine !== false
}

function deviceStorage(): Storage | undefined {
  try {
    return globalThis.localStorage
  } catch {
    return undefined
  }
}
