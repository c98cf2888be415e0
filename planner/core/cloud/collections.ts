import { sleep } from '../base/pace.ts'
import { DAY_MS } from '../time/day-numbers.ts'
import type { DbClient, DbDoc } from './db-client.ts'
import { lastSegment } from './encode.ts'
import { ANSWER_MS, ageOf, inTime, LONGEST_WAIT_MS, MINUTE, SECOND } from './line.ts'
import { readProgress } from './read-progress.ts'
import type { Answer, Reading } from './reading.ts'

/** Sessions and exercises: hundreds of documents with pictures. */
export const LARGE_COLLECTIONS: readonly string[] = ['saved', 'ex']

/** The most that lies between two commits of another device that deletes many. */
const DELETIONS_MS = 10 * SECOND

export interface CollectionOptions {
  /** Names of collections so large that they are read in full once a day, and else only what changed. */
  incrementalCollections?: readonly string[]
  /** The server knows something else of a followed document, or of a collection, than the last read said. */
  onChanged?: (path: string) => void
  /** Least time between two checks of a collection. */
  refreshMs?: number
  /** Where it is kept how far collections have been read; without one, every read is a full one. */
  storage?: Pick<Storage, 'getItem' | 'setItem'> | null
}

export type CollectionAnswer = Answer<DbDoc[]> & { isUnread?: boolean | 'arriving' }

/** How whole collections are read: the large ones once a day, and else the device's copy is compared behind the screens. */
export function createCollections(client: DbClient, reading: Reading, options: CollectionOptions) {
  const { incrementalCollections = [], onChanged = () => {}, refreshMs = 2 * MINUTE } = options
  const progress = readProgress(options.storage)
  /** When each incremental collection was last compared with the server. */
  const checkedAt = new Map<string, number>()
  /** Lists that this device still lacks, though somebody has asked for them. */
  const awaited = new Set<string>()
  const beingEmptied = new Set<string>()

  const isLarge = (path: string) => incrementalCollections.includes(lastSegment(path))

  /** Where the device has no room for a copy, large ones too are always read in full, and all of them is followed. */
  const isIncremental = (path: string) => isLarge(path) && client.persistent()

  /** It is only noted of large ones. */
  const isKnown = (path: string) =>
    !isLarge(path) || (client.persistent() ? progress.lastFullRead(path) > 0 : checkedAt.has(path))

  /** Of a large one what the device knows, with a look at the server behind the screens. */
  async function read(path: string): Promise<CollectionAnswer> {
    const synced = isIncremental(path) && progress.lastFullRead(path)
    if (!reading.isOnline() || !synced || ageOf(synced) > DAY_MS) return readInFull(path)
    const known = await client.cache.collection(path).catch(() => [])
    // Nothing but one's own new documents: the copy is gone, however recent the last full read.
    if (known.every(doc => doc.pending)) return readInFull(path)
    if (isCheckDue(path)) lookForChanges(path, known).catch(() => checkedAt.delete(path))
    return { value: known, fromCache: true }
  }

  async function readInFull(path: string): Promise<CollectionAnswer> {
    const wasKnown = isKnown(path)
    // Without room for a copy the client forgets whatever nobody follows.
    if (!wasKnown && !client.persistent()) client.follow(path, ignore, ignore)
    const patience = wasKnown ? reading.patienceToShow() : undefined
    const { value, fromCache, late } = await reading.read(reader => reader.collection(path), patience)
    if (!fromCache) noteFullRead(path, value)
    const isUnread = fromCache && !wasKnown
    if (!late) return { value, fromCache, isUnread }
    const isComing = isUnread && reading.isArriving()
    const whole = followLate(path, isUnread ? undefined : value, late)
    const arriving = reading.whileArriving(whole, LONGEST_WAIT_MS - ANSWER_MS)
    if (isUnread) void tellOfTurn(path, isComing)
    return { value, fromCache, isUnread: isComing ? 'arriving' : isUnread, late: arriving }
  }

  async function followLate(path: string, told: readonly DbDoc[] | undefined, late: Promise<DbDoc[]>) {
    const docs = await late
    noteFullRead(path, docs)
    if (!told || versionOf(docs) !== versionOf(told)) onChanged(path)
    return docs
  }

  /** A list that was arriving no longer is, or comes after all. */
  async function tellOfTurn(path: string, wasArriving: boolean): Promise<void> {
    if (awaited.has(path)) return
    awaited.add(path)
    while (awaited.has(path) && reading.isArriving() === wasArriving) await sleep(SECOND)
    if (awaited.delete(path)) onChanged(path)
  }

  function noteFullRead(path: string, docs: readonly DbDoc[]): void {
    if (!isLarge(path)) return
    awaited.delete(path)
    checkedAt.set(path, Date.now())
    // The marks outlive the page, and what it holds in memory doesn't.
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

  /** A deletion elsewhere shows only in the number. Returns whether the cache now holds other ids than these. */
  async function lookForDeletions(path: string, ids: ReadonlySet<string>): Promise<boolean> {
    if ((await countOnServer(path)) === ids.size) return false
    // Writes made here meanwhile may have counted on one side only, and the query drops what it misses from the cache.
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

  /** Large collections are read on their own; whatever comes later is followed: all of what was found empty. */
  function stampToFollow(path: string): number | undefined {
    if (!isIncremental(path)) return undefined
    return progress.askedUpTo(path) || (progress.lastFullRead(path) ? 1 : Date.now() - 5 * MINUTE)
  }

  /** Takes what others have changed in what is followed. */
  function hear(path: string, changed: readonly DbDoc[]): void {
    if (isIncremental(path)) {
      progress.noteAnswer(path, changed)
      // Only a wipe deletes what isn't in the trash.
      if (changed.some(({ stored, last }) => !stored && !last?.delAt)) void outlastDeletions(path)
    }
    onChanged(path)
  }

  /** Only the latest documents are followed: with one of them earlier ones may go, for as long as a profile is wiped. */
  async function outlastDeletions(path: string): Promise<void> {
    if (beingEmptied.has(path)) return
    beingEmptied.add(path)
    do await sleep(DELETIONS_MS)
    while (await look(path).catch(() => false))
    beingEmptied.delete(path)
  }

  /** Of a large collection only what is written later is followed: what was deleted meanwhile shows in its number. */
  async function lookAgain(isFollowed: (path: string) => boolean): Promise<void> {
    for (const path of checkedAt.keys()) {
      if (!isIncremental(path) || !isFollowed(path) || !isCheckDue(path)) continue
      await look(path).catch(() => checkedAt.delete(path))
    }
  }

  async function complete(path: string, size: number): Promise<void> {
    const known = await client.cache.collection(path)
    // The newest may have come alone, and says nothing of the others.
    const oldest = Math.min(...known.flatMap(doc => doc.stamp || []))
    const changed = Number.isFinite(oldest) ? await client.stampedSince(path, oldest + 1) : []
    const ids = new Set([...known, ...changed].map(doc => doc.id))
    if (ids.size !== size) await client.server.collection(path)
  }

  return { isKnown, read, noteFullRead, complete, stampToFollow, hear, lookAgain }
}

/** Equal for equal documents. */
function versionOf(docs: readonly DbDoc[]): string {
  return docs
    .map(doc => `${doc.id} ${doc.stamp}`)
    .sort()
    .join('\n')
}

function ignore(): void {}
