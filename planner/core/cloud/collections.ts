import { sleep } from '../base/pace.ts'
import { DAY_MS } from '../time/day-numbers.ts'
import type { DbClient, DbDoc } from './db-client.ts'
import { lastSegment } from './encode.ts'
import { createReadProgress } from './read-progress.ts'
import type { Answer, Reading } from './reading.ts'
import { ANSWER_MS, ageOf, inTime, LONGEST_WAIT_MS, MINUTE, SECOND } from './waiting-times.ts'

/** Sessions and exercises: hundreds of documents with pictures. */
export const LARGE_COLLECTIONS: readonly string[] = ['saved', 'ex']

/** The longest pause between two commits of another device that deletes many documents. */
const DELETIONS_MS = 10 * SECOND

export interface CollectionOptions {
  /** Names of large collections: they are read in full once a day, and in between only their changes. */
  incrementalCollections?: readonly string[]
  /** Called with the path of a followed document or a collection that should be read again. */
  onChanged?: (path: string) => void
  /** Least time between two checks of a collection. */
  refreshMs?: number
  /** Keeps how far collections have been read; by default the local storage. With `null`, every read is a full one. */
  storage?: Pick<Storage, 'getItem' | 'setItem'> | null
}

/** `isUnread`: this device has never had all documents of this large collection; "arriving" while they are downloaded. */
export type CollectionAnswer = Answer<DbDoc[]> & { isUnread?: boolean | 'arriving' }

/** Reads whole collections: large ones in full only once a day, else from the device's copy, checked in the background. */
export function createCollections(client: DbClient, reading: Reading, options: CollectionOptions) {
  const { incrementalCollections = [], onChanged = () => {}, refreshMs = 2 * MINUTE } = options
  const progress = createReadProgress(options.storage)
  /** When each incremental collection was last compared with the server. */
  const checkedAt = new Map<string, number>()
  /** Large collections that a screen has asked for and this device still lacks. */
  const awaited = new Set<string>()
  /** Collections in which `outlastDeletions` is looking for more deletions. */
  const beingEmptied = new Set<string>()

  const isLarge = (path: string) => incrementalCollections.includes(lastSegment(path))

  /** If the device can't keep a lasting copy, even large collections are always read in full and followed as a whole. */
  const isIncremental = (path: string) => isLarge(path) && client.persistent()

  /** Whether this device has ever read all of a collection. Only noted for large ones: the others count as known. */
  const isKnown = (path: string) =>
    !isLarge(path) || (client.persistent() ? progress.lastFullRead(path) > 0 : checkedAt.has(path))

  /**
   * Returns the device's copy of a large collection, and asks the server for changes in the background. Reads the whole
   * collection from the server if it is a small one, or if the last full read was more than a day ago.
   */
  async function read(path: string): Promise<CollectionAnswer> {
    const synced = isIncremental(path) && progress.lastFullRead(path)
    if (!reading.isOnline() || !synced || ageOf(synced) > DAY_MS) return readInFull(path)
    const known = await client.cache.collection(path).catch(() => [])
    // If the copy holds nothing but waiting writes of this device, the rest was lost: the last full read doesn't count.
    if (known.every(doc => doc.pending)) return readInFull(path)
    if (isCheckDue(path)) lookForChanges(path, known).catch(() => checkedAt.delete(path))
    return { value: known, fromCache: true }
  }

  async function readInFull(path: string): Promise<CollectionAnswer> {
    const wasKnown = isKnown(path)
    // Follows the collection: without a lasting copy, the client forgets documents that aren't followed.
    if (!wasKnown && !client.persistent()) client.follow(path, ignore, () => checkedAt.delete(path))
    const patience = wasKnown ? reading.patienceToShow() : undefined
    const { value, fromCache, late } = await reading.read(reader => reader.collection(path), patience)
    if (!fromCache) noteFullRead(path, value)
    const isUnread = fromCache && !wasKnown
    if (!late) return { value, fromCache, isUnread }
    // The server was too slow, and the device's copy answered. The server's answer is still taken when it comes.
    const isComing = isUnread && reading.isArriving()
    const whole = takeLateAnswer(path, isUnread ? undefined : value, late)
    const arriving = reading.whileArriving(whole, LONGEST_WAIT_MS - ANSWER_MS)
    if (isUnread) void reportWhenArrivingChanges(path, isComing)
    return { value, fromCache, isUnread: isComing ? 'arriving' : isUnread, late: arriving }
  }

  /** Waits for an answer that was too slow, and reports a change if it isn't what the screens were `told`. */
  async function takeLateAnswer(path: string, told: readonly DbDoc[] | undefined, late: Promise<DbDoc[]>) {
    const docs = await late
    noteFullRead(path, docs)
    if (!told || versionOf(docs) !== versionOf(told)) onChanged(path)
    return docs
  }

  /** Has screens read the list again when data begin or stop arriving, since they show whether it is being downloaded. */
  async function reportWhenArrivingChanges(path: string, wasArriving: boolean): Promise<void> {
    if (awaited.has(path)) return
    awaited.add(path)
    while (awaited.has(path) && reading.isArriving() === wasArriving) await sleep(SECOND)
    if (awaited.delete(path)) onChanged(path)
  }

  function noteFullRead(path: string, docs: readonly DbDoc[]): void {
    if (!isLarge(path)) return
    awaited.delete(path)
    checkedAt.set(path, Date.now())
    // What `progress` notes outlives the page; a copy that is only in memory doesn't.
    if (!client.persistent()) return
    progress.noteFullRead(path)
    progress.noteAnswer(path, docs)
  }

  const isCheckDue = (path: string) => ageOf(checkedAt.get(path) ?? 0) >= refreshMs

  /** Returns whether there were any. */
  async function lookForChanges(path: string, known: readonly DbDoc[]): Promise<boolean> {
    checkedAt.set(path, Date.now())
    const stamps = new Map(known.map(doc => [doc.id, doc.stamp]))
    const recent = await inTime(client.stampedSince(path, progress.askedUpTo(path)), ANSWER_MS)
    progress.noteAnswer(path, recent)
    const isWritten = recent.some(doc => !doc.pending && doc.stamp !== stamps.get(doc.id))
    const ids = new Set([...stamps.keys(), ...recent.map(doc => doc.id)])
    const isChanged = (await lookForDeletions(path, ids)) || isWritten
    if (isChanged) onChanged(path)
    return isChanged
  }

  /** Other devices' deletions show only in the number of documents. Returns whether the copy no longer matches `ids`. */
  async function lookForDeletions(path: string, ids: ReadonlySet<string>): Promise<boolean> {
    if ((await countOnServer(path)) === ids.size) return false
    // Counts again, and compares with the copy as it is now: since `ids` was taken, this device may have written something,
    // or `stampedSince` may have found deletions.
    const count = await countOnServer(path)
    const cached = await client.cache.collection(path)
    if (count === cached.length) return cached.length !== ids.size || cached.some(doc => !ids.has(doc.id))
    progress.noteAnswer(path, await inTime(client.server.collection(path), ANSWER_MS))
    return true
  }

  async function countOnServer(path: string): Promise<number> {
    await inTime(client.uploaded(), ANSWER_MS)
    return inTime(client.count(path), ANSWER_MS)
  }

  const look = async (path: string) => lookForChanges(path, await client.cache.collection(path))

  /**
   * Of a large collection, only documents with this stamp or a later one are followed: those written since the last answer,
   * or all if the collection was empty then. One that was never read in full is followed from five minutes ago.
   */
  function stampToFollow(path: string): number | undefined {
    if (!isIncremental(path)) return undefined
    return progress.askedUpTo(path) || (progress.lastFullRead(path) ? 1 : Date.now() - 5 * MINUTE)
  }

  /** Handles what other devices have changed in a followed document or collection. */
  function hear(path: string, changed: readonly DbDoc[]): void {
    if (isIncremental(path)) {
      progress.noteAnswer(path, changed)
      // What wasn't in the trash is deleted only when a whole profile is wiped: more deletions will follow.
      if (changed.some(({ stored, last }) => !stored && !last?.delAt)) void outlastDeletions(path)
    }
    onChanged(path)
  }

  /**
   * While another device wipes the profile, this one hears of only some deletions. So this looks for more every ten seconds,
   * until it finds none.
   */
  async function outlastDeletions(path: string): Promise<void> {
    if (beingEmptied.has(path)) return
    beingEmptied.add(path)
    do await sleep(DELETIONS_MS)
    while (await look(path).catch(() => false))
    beingEmptied.delete(path)
  }

  /** To be called after an outage: following a large collection brings what was written meanwhile, but no deletions. */
  async function lookAgain(isFollowed: (path: string) => boolean): Promise<void> {
    for (const path of checkedAt.keys()) {
      if (!isIncremental(path) || !isFollowed(path) || !isCheckDue(path)) continue
      await look(path).catch(() => checkedAt.delete(path))
    }
  }

  /** Fetches what the device's copy lacks of a collection that holds `size` documents. */
  async function complete(path: string, size: number): Promise<void> {
    const known = await client.cache.collection(path)
    // Asks from the oldest known document on, not from the newest: documents between them may be missing.
    const oldest = Math.min(...known.flatMap(doc => doc.stamp || []))
    const changed = Number.isFinite(oldest) ? await client.stampedSince(path, oldest + 1) : []
    const ids = new Set([...known, ...changed].map(doc => doc.id))
    if (ids.size !== size) await client.server.collection(path)
  }

  return { isKnown, read, noteFullRead, complete, stampToFollow, hear, lookAgain }
}

/** A text for comparisons: it is the same as long as no document changes. */
function versionOf(docs: readonly DbDoc[]): string {
  return docs
    .map(doc => `${doc.id} ${doc.stamp}`)
    .sort()
    .join('\n')
}

function ignore(): void {}
