import { disableNetwork, enableNetwork, type Firestore } from 'firebase/firestore'
import { sleep } from '../base/pace.ts'
import { codeOf } from './cloud-error.ts'
import { ANSWER_MS, inTime, SECOND } from './waiting-times.ts'

const RETRY_MS = 20 * SECOND

/**
 * While the database refuses everything, as when its rules have expired, the client works as if offline and now and then tries
 * again. By itself it would give up each refused write, and so lose all that waits on the device.
 */
export function outlastGeneralRefusals(
  /** A client that was just asked its first question. */
  db: Firestore,
  /** Writes a document that is refused only if everything is. */
  tryWriting: () => Promise<unknown>,
  /** Connects again, and follows what was refused meanwhile. */
  followAnew: () => void,
) {
  let isRetryDue = false

  async function pause(): Promise<void> {
    // This fails only if the client has been closed.
    disableNetwork(db).catch(() => {})
    if (isRetryDue) return
    isRetryDue = true
    await sleep(RETRY_MS)
    isRetryDue = false
    followAnew()
  }

  let trial: Promise<string | undefined> | undefined
  /** Whether `error` comes from a general refusal. What is refused at the same time shares one trial. */
  async function isGeneral(error: unknown): Promise<boolean> {
    if (codeOf(error) !== 'permission-denied') return false
    trial ??= inTime(tryWriting(), ANSWER_MS)
      .then(() => undefined, codeOf)
      .finally(() => {
        trial = undefined
      })
    const failure = await trial
    // After any other failure, as on a weak line, the next question may well be answered.
    if (failure === 'permission-denied') void pause()
    return failure !== undefined
  }

  beforeGivingUp(db, async error => {
    const isKept = await isGeneral(error)
    // While connected, the client would go on with later writes.
    if (isKept) void pause()
    return isKept
  })
  return isGeneral
}

export async function reconnect(db: Firestore): Promise<void> {
  // In one go: told to go online while it is, as by a second call, the client would open its connections twice.
  await Promise.all([disableNetwork(db), enableNetwork(db)])
}

type GiveUp = (write: number, error: unknown) => Promise<void>

/** What the client keeps to itself, by its names in the pinned version. */
interface Internals {
  _firestoreClient: {
    _uninitializedComponentsProvider: {
      _online: { createRemoteStore(settings: unknown): { remoteSyncer: { rejectFailedWrite: GiveUp } } }
    }
  }
}

/**
 * Has the client ask before it gives up a refused write. A write that it `keeps` is sent again after the next connection. The
 * parts that this changes exist once the client has been asked something, and until it connects.
 */
function beforeGivingUp(db: Firestore, keeps: (error: unknown) => Promise<boolean>): void {
  const { _online: online } = (db as unknown as Internals)._firestoreClient._uninitializedComponentsProvider
  const { createRemoteStore } = online
  online.createRemoteStore = settings => {
    const store = createRemoteStore.call(online, settings)
    let giveUp: GiveUp
    // The client sets this again with each write.
    Object.defineProperty(store.remoteSyncer, 'rejectFailedWrite', {
      get: (): GiveUp => async (write, error) => {
        if (!(await keeps(error))) await giveUp(write, error)
      },
      set: (given: GiveUp) => {
        giveUp = given
      },
    })
    return store
  }
}
