import { batchesOf, eachOf, sleep } from '../base/pace.ts'
import { CloudError, codeOf } from './cloud-error.ts'
import type { DbClient, DbDoc, DbReader, DbWrite, QueuedWrite } from './db-client.ts'
import { decodeCloudDoc, encodeCloudDoc, lastSegment, MAX_DOC_BYTES, normaliseDocPath } from './encode.ts'
import { createFollowing } from './following.ts'
import { deviceIsOnline, inTime, LONGEST_WAIT_MS } from './line.ts'
import { deviceStorage, readProgress } from './read-progress.ts'

/**
 * The planner's one way to its data: documents and collections by path, each document read and written whole.
 * Reads prefer the server and fall back on the device's copy. Writes wait for their place in the device's queue, never
 * for the server, and fail with `velmar/device-full` when there is no room for them.
 */
export interface CloudStore {
  doc(path: string): DocHandle
  /**
   * Replaces documents and deletes those that come without content: all or none of them, unless they are too heavy for one
   * commit. Then deletions wait until the device has the others. Settles once all is queued.
   */
  writeDocs(writes: readonly DocWrite[]): Promise<void>
  /** Queues the deletion of many documents at once. Settles once it is queued. */
  deleteDocs(paths: readonly string[]): Promise<void>
  /** Deletes documents and waits for the server. Fails on a refusal; on `velmar/pending` the rest is queued. */
  eraseDocs(paths: readonly string[]): Promise<void>
  /**
   * The same for everything in collections that the device knows little of. Unless the server says what there is,
   * the call fails and nothing is deleted.
   */
  emptyCollections(paths: readonly string[]): Promise<void>
  /** Hears of what other devices change in these documents and collections, until the answer is called. */
  follow(paths: readonly string[]): () => void
  /** The same over a new connection, for a device that has slept. What it has missed is heard of now. */
  followAnew(): Promise<void>
  /** Whether the device's copy outlives the page. */
  persistent(): boolean
  /** Counts a change as unsaved until it settles. */
  hold<T>(change: Promise<T>): Promise<T>
  /** Whether anything would be lost with the page: it is not yet in the device's queue. */
  isSaving(): boolean
  /** Whether changes still wait to be uploaded. */
  pendingWrites(): Promise<boolean>
  /** Waits until everything is uploaded; fails with `velmar/pending` when that takes longer. */
  flush(milliseconds?: number): Promise<void>
  /**
   * To be called at the start: asks for a document. When that stays without an answer for so many milliseconds, whatever
   * is read to be shown comes from the device's copy, as far as there is one, until the server is heard. Settles then,
   * and says whether what was shown may be old.
   */
  hearServer(path: string, patience: number): Promise<boolean>
}

/** As the database's own. */
export type DocWrite = readonly [path: string, document?: object, mustExist?: boolean]

export interface DocHandle {
  readonly id: string
  readonly path: string
  /** Whether the device's copy hears of changes by itself as long as the line lives, and has had time to catch up. */
  isFollowed(): boolean
  /** Fails with `velmar/offline-no-data` when neither the server nor the device's copy can answer. */
  get(): Promise<DocSnapshot>
  /** The same for what is to be changed and written back: it waits for the server where `hearServer` spares others that. */
  getLatest(): Promise<DocSnapshot>
  /**
   * What the server says, or has last said of what is followed; else `velmar/offline-no-data`: after that time, or once
   * nothing is arriving any more.
   */
  getToldByServer(milliseconds?: number): Promise<DocSnapshot>
  /** The device's copy, at once, or `velmar/offline-no-data`. */
  getFromCache(): Promise<DocSnapshot>
  /** Replaces the whole document. Settles once that is queued; a document too large never is. */
  set(document: object | undefined): Promise<void>
  /**
   * Reads and writes on the server in one step, which is never queued: `change` runs again when somebody else wrote in
   * between, and writes nothing by returning `undefined`. Returns the document as the server then has it, with the stamp
   * of the one that was read: whatever is later has a later one, and reads may answer with earlier ones for a moment.
   * The page hears of it as of another device's change, unless it `isShown` by whoever calls.
   */
  transact(change: (document: unknown) => object | undefined, isShown?: boolean): Promise<DocSnapshot>
  delete(): Promise<void>
  collection(name: string): CollectionHandle
}

export interface CollectionHandle {
  readonly path: string
  /** Whether the device has ever had all of it. */
  isKnown(): boolean
  doc(id: string): DocHandle
  get(): Promise<CollectionSnapshot>
  /** As that of a document. */
  getToldByServer(milliseconds?: number): Promise<CollectionSnapshot>
  /** The device's copy, at once. */
  getFromCache(): Promise<CollectionSnapshot>
  /** Those whose field is one of these texts, at most 30, as the server says; else `velmar/offline-no-data`. */
  withField(field: string, texts: readonly string[]): Promise<CollectionSnapshot>
  /** Fetches what the device's copy lacks of a collection that holds `size` documents; fails without the server. */
  complete(size: number): Promise<void>
  /** The server's own answer, or `velmar/offline-no-data`: which documents there are, without their content. */
  idsFromServer(): Promise<string[]>
}

export interface DocSnapshot {
  readonly id: string
  readonly exists: boolean
  /** When the server took it, in milliseconds; 0 when it still has to, or there is none. */
  readonly stamp: number
  /** The device's copy answered; the server may know better. */
  readonly fromCache: boolean
  data(): unknown
}

/** Only said of large collections. */
export type Unread = boolean | 'arriving'

export interface CollectionSnapshot {
  readonly docs: readonly DocSnapshot[]
  readonly size: number
  /** The device's copy answered: it holds what was read before, and so perhaps only a part. */
  readonly fromCache: boolean
  /** Nobody knows what it holds: this device has never had the server's answer, or not all of it yet. */
  readonly isUnread?: Unread
  /** The server's answer, when it was too slow to wait for and is still on its way. Fails once nothing is arriving. */
  readonly late?: Promise<CollectionSnapshot>
}

export interface CloudStoreOptions {
  maxBytes?: number
  /** How long the server may take before the device's copy answers. */
  timeoutMs?: number
  isOnline?: () => boolean
  /** Whether a document may no longer be written. */
  isClosed?: (path: string) => boolean
  /** A queued write or deletion was refused. */
  onWriteError?: (error: unknown, path: string) => void
  /** Names of collections so large that they are read in full once a day, and else only what changed. */
  incrementalCollections?: readonly string[]
  /** The server knows something else of a followed document, or of a collection, than the last read said. */
  onChanged?: (path: string) => void
  /** Observes what is read from the server. */
  onRead?: (kind: 'full' | 'incr' | 'count', collection: string, documents: number) => void
  /** Age at which an incremental collection is read in full again. */
  fullSyncMs?: number
  /** Least time between two checks of a collection. */
  refreshMs?: number
  /** Where it is kept how far collections have been read; without one, every read is a full one. */
  storage?: Pick<Storage, 'getItem' | 'setItem'> | null
}

/** Sessions and exercises: hundreds of documents with pictures. */
export const LARGE_COLLECTIONS: readonly string[] = ['saved', 'ex']

const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE

/** A commit may weigh 10 MiB, the documents that it deletes included, and a document almost one. */
const MAX_COMMIT_BYTES = 9_000_000
const DELETIONS_PER_COMMIT = 10
/** The most that lies between two commits of another device that deletes many. */
const DELETIONS_MS = 10 * SECOND
/** How long a document waits for a server that leaves others without an answer. */
const SILENT_LINE_MS = 2 * SECOND
/** How long the start goes on with the device's copy once it has turned to that: the lists come last. */
const START_MS = 5 * SECOND
/** How long a wipe waits for each of its commits. */
const COMMIT_WAIT_MS = 20 * SECOND

export function createCloudStore(client: DbClient, options: CloudStoreOptions = {}): CloudStore {
  const {
    maxBytes = MAX_DOC_BYTES,
    timeoutMs = 8 * SECOND,
    isOnline = deviceIsOnline,
    isClosed,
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
  const progress = readProgress(storage)
  const unsaved = new Set<Promise<unknown>>()
  /** Answers that were too slow to wait for and are still on their way. */
  const overdue = new Set<Promise<unknown>>()
  /** Only until the server is heard for the first time: settles when that takes too long. */
  let silence: Promise<void> | undefined

  const following = createFollowing(client, stampToFollow, (path, changed) => {
    if (isIncremental(path)) {
      progress.noteAnswer(path, changed)
      // Only a wipe deletes what isn't in the trash.
      if (changed.some(({ stored, last }) => !stored && !last?.delAt)) void outlastDeletions(path)
    }
    onChanged?.(path)
  })
  const beingEmptied = new Set<string>()

  /** Only the latest documents are followed: with one of them earlier ones may go, for as long as a profile is wiped. */
  async function outlastDeletions(path: string): Promise<void> {
    if (beingEmptied.has(path)) return
    beingEmptied.add(path)
    const look = async () => lookForChanges(path, await client.cache.collection(path))
    do await sleep(DELETIONS_MS)
    while (await look().catch(() => false))
    beingEmptied.delete(path)
  }

  /** Something is coming: what was asked for, or what stands before it in the queue. */
  const isArriving = () => client.heardAt() > Date.now() - timeoutMs

  /** An answer, or a failure when that takes longer and nothing is arriving any more. */
  function whileArriving<T>(answer: Promise<T>, milliseconds: number): Promise<T> {
    return inTime(answer, milliseconds).catch(error => {
      if (codeOf(error) !== 'velmar/timeout' || !isArriving()) throw error
      return whileArriving(answer, SECOND)
    })
  }

  const isIncremental = (path: string) => incrementalCollections.includes(lastSegment(path))

  /** It is only noted of large ones. */
  const isKnown = (path: string) => !isIncremental(path) || progress.lastFullRead(path) > 0

  /**
   * The server's answer if it comes in time, else the device's copy: when `patience` ends, if there is one by then. Without
   * one the answer is waited for as long as it is arriving.
   */
  async function read<T>(
    ask: (reader: DbReader) => Promise<T>,
    patience?: Promise<void>,
  ): Promise<Answer<T>> {
    if (!isOnline()) return { value: await ask(client.cache), fromCache: true }
    const server = ask(client.server)
    const copy = async () => ({ value: await ask(client.cache), fromCache: true, late: server })
    const answer = inTime(server, timeoutMs).then(
      value => ({ value, fromCache: false }),
      async error => {
        if (codeOf(error) === 'unavailable') return { value: await ask(client.cache), fromCache: true }
        if (codeOf(error) !== 'velmar/timeout') throw error
        return copy().catch(async error => {
          if (!isArriving()) throw error
          return { value: await whileArriving(server, SECOND), fromCache: false }
        })
      },
    )
    return patience ? Promise.race([answer, patience.then(copy).catch(() => answer)]) : answer
  }

  /** The server's own answer or none. */
  async function readServer<T>(ask: (reader: DbReader) => Promise<T>, milliseconds: number): Promise<T> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    return whileArriving(ask(client.server), milliseconds).catch(withoutData)
  }

  async function readDoc(path: string, patience = lateLine()): Promise<DocSnapshot> {
    const ask = (reader: DbReader) =>
      reader === client.server && isInFollowed(path) ? docInFollowed(path) : reader.doc(path)
    const { value, fromCache, late } = await read(ask, patience).catch(withoutData)
    if (late && !patience) holdIn(overdue, late)
    return snapshotOf(value, fromCache)
  }

  const isInFollowed = (path: string) => {
    const collection = collectionPathOf(path)
    return following.isFollowed(collection) && !LARGE_COLLECTIONS.includes(lastSegment(collection))
  }

  const asked = new Map<string, Promise<DbDoc[]>>()

  /** The client knows what it follows without asking the server: of a collection all documents, but not a single one. */
  async function docInFollowed(path: string): Promise<DbDoc> {
    const collection = collectionPathOf(path)
    // Many are changed at once; whoever comes later may have written one of them since.
    const all =
      asked.get(collection) ??
      Promise.resolve().then(() => {
        asked.delete(collection)
        return client.server.collection(collection)
      })
    asked.set(collection, all)
    const id = lastSegment(path)
    return (await all).find(doc => doc.id === id) ?? { id, stored: undefined, stamp: 0, pending: false }
  }

  /** A save reads several documents in turn: on a silent line only the first answer is waited for in full. */
  const lateLine = () => (overdue.size ? sleep(SILENT_LINE_MS) : undefined)

  async function readCollection(path: string): Promise<CollectionSnapshot> {
    const wasKnown = isKnown(path)
    const patience = wasKnown ? (silence ?? lateLine()) : undefined
    const { value, fromCache, late } = await read(reader => reader.collection(path), patience)
    if (!fromCache) noteFullRead(path, value)
    const isUnread = fromCache && !wasKnown
    const answer = collectionOf(value, fromCache)
    if (!late) return { ...answer, isUnread }
    if (!patience) holdIn(overdue, late)
    const isComing = isUnread && isArriving()
    const whole = followLate(path, isUnread ? undefined : value, late)
    const arriving = whileArriving(whole, LONGEST_WAIT_MS - timeoutMs)
    // Whoever needs it hears of a failure; the others have the device's copy, or were told whether it was coming.
    arriving.catch(() => {})
    if (isUnread) void tellOfTurn(path, isComing)
    return { ...answer, isUnread: isComing ? 'arriving' : isUnread, late: arriving }
  }

  /** Lists that this device still lacks, though somebody has asked for them. */
  const awaited = new Set<string>()

  /** A list that was arriving no longer is, or comes after all. */
  async function tellOfTurn(path: string, wasArriving: boolean): Promise<void> {
    if (awaited.has(path)) return
    awaited.add(path)
    while (awaited.has(path) && isArriving() === wasArriving) await sleep(SECOND)
    if (awaited.delete(path)) onChanged?.(path)
  }

  async function followLate(path: string, told: readonly DbDoc[] | undefined, late: Promise<DbDoc[]>) {
    const docs = await late
    noteFullRead(path, docs)
    if (!told || versionOf(docs) !== versionOf(told)) onChanged?.(path)
    return collectionOf(docs, false)
  }

  function noteFullRead(path: string, docs: readonly DbDoc[]): void {
    onRead?.('full', path, docs.length)
    awaited.delete(path)
    if (!isIncremental(path)) return
    checkedAt.set(path, Date.now())
    progress.noteFullRead(path)
    progress.noteAnswer(path, docs)
  }

  /** Large collections are read on their own; whatever comes later is followed: all of what was found empty. */
  function stampToFollow(path: string): number | undefined {
    if (!LARGE_COLLECTIONS.includes(lastSegment(path))) return undefined
    return progress.askedUpTo(path) || (progress.lastFullRead(path) ? 1 : Date.now() - 5 * MINUTE)
  }

  /** When the device last began to hear of changes: it may still have to learn of earlier ones. */
  let followedSince = 0

  function follow(paths: readonly string[]): () => void {
    followedSince = Date.now()
    return following.follow(paths)
  }

  async function followAnew(): Promise<void> {
    followedSince = Date.now()
    await client.reconnect().catch(() => {})
    following.tryAgain()
    // Of a large collection only what is written later is followed: what was deleted meanwhile shows in its number.
    for (const path of checkedAt.keys()) {
      if (!following.isFollowed(path) || !isCheckDue(path)) continue
      const look = client.cache.collection(path).then(known => lookForChanges(path, known))
      await look.catch(() => checkedAt.delete(path))
    }
  }

  const isCheckDue = (path: string) => ageOf(checkedAt.get(path) ?? 0) >= refreshMs

  /** What the device knows, with a look at the server behind the screens. */
  async function readIncrementally(path: string): Promise<CollectionSnapshot> {
    const synced = progress.lastFullRead(path)
    if (!isOnline() || !synced || ageOf(synced) > fullSyncMs) return readCollection(path)
    const known = await client.cache.collection(path).catch(() => [])
    // Nothing but one's own new documents: the copy is gone, however recent the last full read.
    if (known.every(doc => doc.pending)) return readCollection(path)

    if (isCheckDue(path)) lookForChanges(path, known).catch(() => checkedAt.delete(path))
    return collectionOf(known, true)
  }

  /** Returns whether there were any. */
  async function lookForChanges(path: string, known: readonly DbDoc[]): Promise<boolean> {
    checkedAt.set(path, Date.now())
    const stamps = new Map(known.map(doc => [doc.id, doc.stamp]))
    const recent = await inTime(client.stampedSince(path, progress.askedUpTo(path)), timeoutMs)
    onRead?.('incr', path, recent.length)
    progress.noteAnswer(path, recent)
    const isWritten = recent.some(doc => !doc.pending && doc.stamp !== stamps.get(doc.id))
    const ids = new Set([...stamps.keys(), ...recent.map(doc => doc.id)])
    const isChanged = (await lookForDeletions(path, ids)) || isWritten
    if (isChanged) onChanged?.(path)
    return isChanged
  }

  /** A deletion elsewhere shows only in the number. Returns whether the cache now holds other ids than these. */
  async function lookForDeletions(path: string, ids: ReadonlySet<string>): Promise<boolean> {
    if ((await countOnServer(path)) === ids.size) return false
    // Writes made here meanwhile may have counted on one side only, and the query drops what it misses from the cache.
    const count = await countOnServer(path)
    const cached = await client.cache.collection(path)
    if (count === cached.length) return cached.length !== ids.size || cached.some(doc => !ids.has(doc.id))
    const all = await inTime(client.server.collection(path), timeoutMs)
    onRead?.('full', path, all.length)
    progress.noteAnswer(path, all)
    return true
  }

  async function countOnServer(path: string): Promise<number> {
    await inTime(client.uploaded(), timeoutMs)
    const count = await inTime(client.count(path), timeoutMs)
    onRead?.('count', path, 1)
    return count
  }

  async function complete(path: string, size: number): Promise<void> {
    const known = await client.cache.collection(path)
    // The newest may have come alone, and says nothing of the others.
    const oldest = Math.min(...known.flatMap(doc => doc.stamp || []))
    const changed = Number.isFinite(oldest) ? await client.stampedSince(path, oldest + 1) : []
    const ids = new Set([...known, ...changed].map(doc => doc.id))
    if (ids.size !== size) await client.server.collection(path)
  }

  async function hearServer(path: string, patience: number): Promise<boolean> {
    // It is being listened for already.
    if (silence) return false
    const heard = untilHeard(path)
    let isSilent = false
    silence = inTime(heard, patience).then(
      () => new Promise(() => {}),
      () => {
        isSilent = true
      },
    )
    const start = sleep(patience + START_MS)
    await heard
    if (isSilent) await start
    silence = undefined
    return isSilent
  }

  async function untilHeard(path: string): Promise<void> {
    // A refusal is an answer too, and a device that is offline hears when that ends.
    const isHeard = () =>
      inTime(client.server.doc(path), 10 * SECOND).then(
        () => true,
        error => !isUnreachable(error) || !isOnline(),
      )
    while (!(await isHeard())) await sleep(SECOND)
  }

  async function transact(
    path: string,
    change: (document: unknown) => object | undefined,
    isShown = false,
  ): Promise<DocSnapshot> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    let isGivenUp = false
    /** Whoever only asks is told, and nobody else. */
    let isWriting = false
    let result: Pick<DbDoc, 'stored' | 'stamp'> = { stored: undefined, stamp: 0 }
    const committed = client.transact(path, ({ stored, stamp }) => {
      // A later attempt may have written by now: this one must not run over it.
      const next = isGivenUp ? undefined : change(decodeCloudDoc(stored))
      const encoded = next && encodeCloudDoc(next, maxBytes)
      isWriting = !!encoded
      if (isShown && encoded) following.noteWrite(path, encoded)
      result = { stored: encoded ?? stored, stamp }
      return encoded
    })
    await inTime(committed, timeoutMs).catch(error => {
      isGivenUp = true
      if (isWriting && !isUnreachable(error)) reportRefusal(error, path)
      withoutData(error)
    })
    // The cache learns nothing from a transaction. What is followed answers as it was before, and tells of it in a moment.
    if (!following.isFollowed(path)) await readServer(reader => reader.doc(path), timeoutMs)
    return snapshotOf({ id: lastSegment(path), ...result }, false)
  }

  function queueCommit(writes: readonly DbWrite[]): Promise<QueuedWrite> {
    for (const [path, document] of writes) following.noteWrite(path, document)
    return holdWrite(client.commit(writes))
  }

  const queueDeletions = (paths: readonly string[]) =>
    batchesOf(
      paths.map(path => [normaliseDocPath(path)] as const),
      DELETIONS_PER_COMMIT,
    ).map(queueCommit)

  async function deleteDocs(paths: readonly string[]): Promise<void> {
    await Promise.all(queueDeletions(paths).map(commit => report(commit, paths[0]!)))
  }

  async function writeDocs(writes: readonly DocWrite[]): Promise<void> {
    const encoded = writes.map(([path, ...what]) => encodeWrite(normaliseDocPath(path), ...what))
    const queue = (commit: readonly DbWrite[]) => report(queueCommit(commit), commit[0]![0])
    const deleted = encoded.flatMap(([path, document]) => (document ? [] : path))
    // Without deletions nothing is waited for: what is written next comes next.
    const copies = deleted.length ? await Promise.all(deleted.map(copyOf)) : []
    const contents = [...encoded.map(([, document]) => document), ...copies]
    if (JSON.stringify(contents).length <= MAX_COMMIT_BYTES) return queue(encoded)
    await Promise.all(encoded.filter(([, document]) => document).map(write => queue([write])))
    await deleteDocs(deleted)
  }

  const copyOf = (path: string) =>
    client.cache.doc(path).then(
      ({ stored }) => stored,
      () => undefined,
    )

  function encodeWrite(path: string, document?: object, mustExist?: boolean): DbWrite {
    if (document && isClosed?.(path)) throw new CloudError('velmar/closed')
    return [path, document && encodeCloudDoc(document, maxBytes), mustExist]
  }

  /** Settles once a write is queued; what the server refuses later is reported. */
  async function report(write: Promise<QueuedWrite>, path: string): Promise<void> {
    const { uploaded } = await write
    uploaded.catch(error => reportRefusal(error, path))
  }

  function holdWrite(write: Promise<QueuedWrite>): Promise<QueuedWrite> {
    // A queue that goes with the page keeps nothing.
    hold(write.then(({ uploaded }) => (client.persistent() ? undefined : uploaded))).catch(() => {})
    return write
  }

  const hold = <T>(change: Promise<T>) => holdIn(unsaved, change)

  async function eraseDocs(paths: readonly string[]): Promise<void> {
    const commits = queueDeletions(paths).map(async commit => (await commit).uploaded)
    // Only the first failure is passed on.
    void Promise.allSettled(commits)
    for (const commit of commits) await inTime(commit, COMMIT_WAIT_MS, 'velmar/pending')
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
    await eraseDocs([...copied, ...(await eraseDirectly(others))])
  }

  /** Returns what is left to delete when the network fails. */
  async function eraseDirectly(paths: readonly string[]): Promise<string[]> {
    const left: string[] = []
    await eachOf(batchesOf(paths, DELETIONS_PER_COMMIT), 6, async batch => {
      if (left.length) return void left.push(...batch)
      await inTime(client.erase(batch), COMMIT_WAIT_MS).catch(error => {
        if (!isUnreachable(error)) throw error
        left.push(...batch)
      })
    })
    return left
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
      isFollowed: () => following.isFollowed(path) && ageOf(followedSince) >= timeoutMs,
      get: () => readDoc(path, silence),
      getLatest: () => readDoc(path),
      getToldByServer: async (milliseconds = 10 * SECOND) =>
        snapshotOf(await readServer(reader => reader.doc(path), milliseconds), false),
      getFromCache: async () => snapshotOf(await client.cache.doc(path).catch(withoutData), true),
      set: async (document = {}) => report(queueCommit([encodeWrite(path, document)]), path),
      transact: (change, isShown) => transact(path, change, isShown),
      delete: () => deleteDocs([path]),
      collection: name => collectionHandle(`${path}/${normaliseDocPath(name)}`),
    }
  }

  function collectionHandle(path: string): CollectionHandle {
    return {
      path,
      isKnown: () => isKnown(path),
      doc: id => docHandle(`${path}/${normaliseDocPath(id)}`),
      get: () => (isIncremental(path) ? readIncrementally(path) : readCollection(path)),
      getToldByServer: async (milliseconds = MINUTE) => {
        const docs = await readServer(reader => reader.collection(path), milliseconds)
        noteFullRead(path, docs)
        return collectionOf(docs, false)
      },
      getFromCache: async () => collectionOf(await client.cache.collection(path), true),
      withField: async (field, texts) => {
        const ask = () => client.withField(path, field, texts)
        return collectionOf(await readServer(ask, LONGEST_WAIT_MS), false)
      },
      complete: size => complete(path, size),
      idsFromServer: () => readIds(path),
    }
  }

  async function flush(milliseconds = 15 * SECOND): Promise<void> {
    if (!(await isUploaded(milliseconds))) throw new CloudError('velmar/pending')
  }

  const isUploaded = (milliseconds: number) =>
    inTime(uploaded(), milliseconds).then(
      () => true,
      () => false,
    )

  async function uploaded(): Promise<void> {
    while (unsaved.size) await Promise.allSettled(unsaved)
    await client.uploaded()
  }

  return {
    doc: path => docHandle(normaliseDocPath(path)),
    writeDocs,
    deleteDocs,
    eraseDocs,
    emptyCollections,
    follow,
    followAnew,
    persistent: () => client.persistent(),
    hold,
    isSaving: () => unsaved.size > 0,
    pendingWrites: async () => !(await isUploaded(400)),
    flush,
    hearServer,
  }
}

interface Answer<T> {
  value: T
  fromCache: boolean
  late?: Promise<T>
}

function snapshotOf({ id, stored, stamp }: Omit<DbDoc, 'pending'>, fromCache: boolean): DocSnapshot {
  const document = decodeCloudDoc(stored)
  return { id, exists: document !== undefined, stamp, fromCache, data: () => document }
}

/** Keeps a promise among others until it settles. */
function holdIn<T>(others: Set<Promise<unknown>>, promise: Promise<T>): Promise<T> {
  others.add(promise)
  const end = () => void others.delete(promise)
  promise.then(end, end)
  return promise
}

const collectionPathOf = (path: string) => path.slice(0, path.lastIndexOf('/'))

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

/** Nobody could be asked: said in the planner's own words. */
function withoutData(error: unknown): never {
  throw isUnreachable(error) ? new CloudError('velmar/offline-no-data') : error
}

function isUnreachable(error: unknown): boolean {
  return ['unavailable', 'velmar/timeout'].includes(codeOf(error))
}
