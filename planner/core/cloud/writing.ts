import { batchesOf, holdIn } from '../base/pace.ts'
import { CloudError, codeOf, failWithoutData, isUnreachable } from './cloud-error.ts'
import type { DbClient, DbDoc, DbWrite, QueuedWrite } from './db-client.ts'
import { decodeCloudDoc, encodeCloudDoc, lastSegment, normaliseDocPath } from './encode.ts'
import type { createFollowing } from './following.ts'
import type { Reading } from './reading.ts'
import { ANSWER_MS, inTime, MINUTE, SECOND } from './waiting-times.ts'

/** A commit may weigh 10 MiB, the documents that it deletes included, and a document almost one. */
const MAX_COMMIT_BYTES = 9_000_000
export const DELETIONS_PER_COMMIT = 10

export interface WritingOptions {
  /** Whether a document may no longer be written. */
  isClosed?: (path: string) => boolean
  /** A queued write or deletion was refused. */
  onWriteError?: (error: unknown, path: string) => void
}

export type Writing = ReturnType<typeof createWriting>

/** The device's queue of writes, and the one write that never waits there: a transaction. */
export function createWriting(
  client: DbClient,
  following: ReturnType<typeof createFollowing>,
  reading: Reading,
  { isClosed, onWriteError }: WritingOptions,
) {
  /** Writes on their way to the queue, or in a queue that is lost with the page. */
  const unsaved = new Set<Promise<unknown>>()
  /** Whether `reportIfNothingIsTaken` is watching a write of this page. */
  let isWatching = false

  async function writeDocs(writes: readonly DbWrite<object>[]): Promise<void> {
    const encoded = writes.map(([path, ...what]) => encodeWrite(normaliseDocPath(path), ...what))
    const queue = (commit: readonly DbWrite[]) => report(queueCommit(commit), commit[0]![0])
    const deleted = encoded.flatMap(([path, document]) => (document ? [] : path))
    // Without deletions nothing is awaited here: writes must be queued in the order in which they are made.
    const copies = deleted.length
      ? await Promise.all(deleted.map(path => client.cache.doc(path).catch(() => {})))
      : []
    const contents = [...encoded.map(([, document]) => document), ...copies.map(copy => copy?.stored)]
    if (JSON.stringify(contents).length <= MAX_COMMIT_BYTES) return queue(encoded)
    await Promise.all(encoded.filter(([, document]) => document).map(write => queue([write])))
    await deleteDocs(deleted)
  }

  function encodeWrite(path: string, document?: object, mustExist?: boolean): DbWrite {
    if (document && isClosed?.(path)) throw new CloudError('velmar/closed')
    return [path, document && encodeCloudDoc(document), mustExist]
  }

  async function deleteDocs(paths: readonly string[]): Promise<void> {
    await Promise.all(queueDeletions(paths).map(commit => report(commit, paths[0]!)))
  }

  const queueDeletions = (paths: readonly string[]) =>
    batchesOf(
      paths.map(path => [normaliseDocPath(path)] as const),
      DELETIONS_PER_COMMIT,
    ).map(queueCommit)

  function queueCommit(writes: readonly DbWrite[]): Promise<QueuedWrite> {
    for (const [path, document] of writes) following.noteWrite(path, document)
    const commit = client.commit(writes)
    // In a queue that is lost with the page, a write is unsaved until it is uploaded.
    hold(commit.then(({ uploaded }) => (client.persistent() ? undefined : uploaded))).catch(() => {})
    return commit
  }

  /** Settles once a write is queued; what the server refuses later is reported. */
  async function report(write: Promise<QueuedWrite>, path: string): Promise<void> {
    const { uploaded } = await write
    uploaded.catch(error => onWriteError?.(error, path))
    if (isWatching) return
    isWatching = true
    void reportIfNothingIsTaken(uploaded, path).then(() => {
      isWatching = false
    })
  }

  /**
   * If the server takes no writes at all, as when its quota is used up, they wait on the device, perhaps for weeks. This
   * reports it after a minute.
   */
  async function reportIfNothingIsTaken(uploaded: Promise<void>, path: string): Promise<void> {
    const isWaiting = await inTime(uploaded, MINUTE).catch(error => codeOf(error) === 'velmar/timeout')
    if (isWaiting)
      await client.tryWriting().catch(error => codeOf(error) !== 'unavailable' && onWriteError?.(error, path))
  }

  async function transact(
    path: string,
    change: (document: unknown) => object | undefined,
    isShown = false,
  ): Promise<Omit<DbDoc, 'pending'>> {
    if (!reading.isOnline()) throw new CloudError('velmar/offline-no-data')
    let isGivenUp = false
    /** If the transaction only reads, its failure is reported to its caller alone, not to `onWriteError`. */
    let isWriting = false
    let result: Pick<DbDoc, 'stored' | 'stamp'> = { stored: undefined, stamp: 0 }
    const committed = client.transact(path, ({ stored, stamp }) => {
      // After a timeout this transaction must not write any more: a later one may have done so.
      const next = isGivenUp ? undefined : change(decodeCloudDoc(stored))
      const encoded = next && encodeCloudDoc(next)
      isWriting = !!encoded
      if (isShown && encoded) following.noteWrite(path, encoded)
      result = { stored: encoded ?? stored, stamp }
      return encoded
    })
    await inTime(committed, ANSWER_MS).catch(error => {
      isGivenUp = true
      if (isWriting && !isUnreachable(error)) onWriteError?.(error, path)
      failWithoutData(error)
    })
    // A transaction leaves the cache as it was: reading the document renews it. For a followed one that happens by itself.
    if (!following.isFollowed(path)) await reading.readServer(reader => reader.doc(path), ANSWER_MS)
    return { id: lastSegment(path), ...result }
  }

  const hold = <T>(change: Promise<T>) => holdIn(unsaved, change)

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

  const isSaving = () => unsaved.size > 0

  // Phones often close a page within a minute: what earlier pages have left is watched, too.
  void reportIfNothingIsTaken(client.uploaded(), '')

  return { writeDocs, transact, deleteDocs, queueDeletions, hold, isSaving, isUploaded, flush }
}
