import { clearIndexedDbPersistence, type Firestore } from 'firebase/firestore'
import { hasLocalRoom, localKeys, removeLocalWhere } from '../../../common/local-storage.ts'
import { hasSafariEngine } from '../../../common/safari.ts'
import { sleep } from '../base/pace.ts'
import { isUnreachable } from './cloud-error.ts'
import { ANSWER_MS, ageOf, SECOND } from './waiting-times.ts'

/*
 * Workarounds for faults of the database's client, and of browsers with it. Some patch built-ins of the browser as soon as this
 * file is loaded, and suit the pinned version of `firebase`.
 */

/**
 * From version 26.4 on, Safari's engine keeps back the end of an answer that stays open: reads and uploads then take half a
 * minute. There, the server is to end each answer once it has sent something.
 */
export const ENDS_ANSWERS = hasSafariEngine()

/**
 * The client reports each write to other tabs through the local storage, which all three apps fill, and would break down
 * once that is full. Its failures there are ignored: other tabs then learn of a write only when they read.
 */
if ('Storage' in globalThis) {
  const { setItem } = Storage.prototype
  Storage.prototype.setItem = function (key, text) {
    try {
      setItem.call(this, key, text)
    } catch (error) {
      if (!key.startsWith('firestore_')) throw error
    }
  }
}

/** The client stores a commit as often as it has writes, each time with all its pictures. Here it is stored only once. */
if ('IDBObjectStore' in globalThis) {
  const { put } = IDBObjectStore.prototype
  const stored = new WeakSet<object>()
  IDBObjectStore.prototype.put = function (record, ...key) {
    if (this.name !== 'mutations') return put.call(this, record, ...key)
    // Like `put`, this answers with the key.
    if (stored.has(record)) return this.getKey(record.batchId) as IDBRequest<IDBValidKey>
    stored.add(record)
    return put.call(this, record, ...key)
  }
}

/** Whether the client notes under this key of the local storage, for other tabs, that writes wait to be uploaded. */
const notesWaitingWrites = (key: string): boolean => key.startsWith('firestore_mutations_')

/** How long the device may take to answer the client. After that, the page does without its copy, if the server answers. */
const ANSWER_SECONDS = 20

/**
 * Settles once the device has answered, or the server has and the device still hasn't. If changes wait there to be uploaded,
 * only the device counts: the page would lack them, and they would later undo what is done meanwhile.
 */
export async function neverAnswers(
  device: Promise<unknown>,
  askServer: () => Promise<unknown>,
): Promise<boolean> {
  let isPending = true
  const hear = () => {
    isPending = false
  }
  device.then(hear, hear)
  // The client notes waiting changes in the local storage. Where that is full, some may wait without a note.
  const isWaiting = () => !hasLocalRoom() || localKeys(notesWaitingWrites).length > 0
  const isHeard = () =>
    askServer().then(
      () => true,
      error => !isUnreachable(error),
    )
  do {
    // Counted in seconds, as a phone may sleep meanwhile: once awake, it has one more to answer.
    for (let i = 0; i < ANSWER_SECONDS; i++) await sleep(SECOND)
  } while (isPending && (isWaiting() || !(await isHeard())))
  // The page's reads are now repeated by a client without a copy. They would fail at once if no data seemed to arrive.
  if (isPending) lastDataAt = Date.now()
  return isPending
}

/** When data last arrived. The client reports an answer only once it is complete, which takes long with pictures. */
let lastDataAt = 0
export const heardAt = (): number => lastDataAt
if ('ReadableStreamDefaultReader' in globalThis) {
  const { read } = ReadableStreamDefaultReader.prototype
  ReadableStreamDefaultReader.prototype.read = async function () {
    const part = await read.call(this)
    lastDataAt = Date.now()
    if (ENDS_ANSWERS) {
      if (isAnswerArriving()) claimOpenAnswer(part.value)
      if (part.done) incompleteAnswers.delete(this)
      else incompleteAnswers.set(this, lastDataAt)
    }
    return part
  }
}

/** The answers of which only a part has arrived, with the time of that. */
const incompleteAnswers = new Map<object, number>()

function isAnswerArriving(): boolean {
  // After so long a silence, the line has lost the rest.
  for (const [answer, time] of incompleteAnswers)
    if (ageOf(time) >= ANSWER_MS) incompleteAnswers.delete(answer)
  return incompleteAnswers.size > 0
}

/**
 * The server replies to each message of the client whether it has an answer open. One that it ends counts as closed once it is
 * sent, though a slow line may take minutes to bring it. The client would break it off and ask for all of it again, up to three
 * times, and then wait for ever. So while an answer arrives, the server's "closed" becomes "open".
 */
function claimOpenAnswer(data: unknown): void {
  if (!(data instanceof Uint8Array)) return
  // The reply is like "15\n[0,129,4850184]": its length, and 0 for "closed".
  const start = String.fromCharCode(...data.subarray(0, 6))
  if (/^\d+\n\[0,/.test(start)) data[start.indexOf('[') + 1] = '1'.charCodeAt(0)
}

/**
 * The queue of a client that has ended refuses all tasks, even its closing, and so would leave connections and the device's
 * copy open. The closing is then done without the queue.
 *
 * A client whose storage is stuck does its tasks once that opens, even after its closing. It would store writes that the next
 * client has made meanwhile, and a later page would upload them again. So tasks that wait are dropped.
 */
export function letClose(db: Firestore): void {
  const { _queue: queue } = db as unknown as Internals
  queue.enterRestrictedMode(true)
  const enqueue = queue[CLOSING]
  queue[CLOSING] = task => {
    try {
      enqueue.call(queue, task)
    } catch {
      void task()
    }
  }
}
const CLOSING = 'enqueueAndForgetEvenWhileRestricted'

interface Internals {
  _queue: Record<typeof CLOSING, (task: () => Promise<void>) => void> & {
    enterRestrictedMode(dropsTasks: boolean): void
  }
}

/**
 * Deletes the copy of a closed client. The client would first wait for its closing. If the storage is stuck, the next account
 * opens the copy meanwhile, and would lose what it has saved there.
 */
export function clearCopy(db: Firestore): Promise<void> {
  // The client never deletes its notes that writes wait. With them, no later page would do without stuck storage.
  removeLocalWhere(notesWaitingWrites)
  const { _queue: queue } = db as unknown as Internals
  queue[CLOSING] = task => void task()
  return clearIndexedDbPersistence(db)
}
