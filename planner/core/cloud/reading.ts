import { holdIn, sleep } from '../base/pace.ts'
import { CloudError, codeOf, failWithoutData, isUnreachable } from './cloud-error.ts'
import type { DbClient, DbReader } from './db-client.ts'
import { ANSWER_MS, inTime, SECOND } from './waiting-times.ts'

/** How long a read waits for the server while earlier answers are overdue. */
const SILENT_LINE_MS = 2 * SECOND
/**
 * If the server is silent when the app starts, screens read the device's copy for at least this long, even if the server
 * answers sooner: the lists are read last, and must not wait for it.
 */
const START_MS = 5 * SECOND

export interface Answer<T> {
  value: T
  fromCache: boolean
  /** The server's answer, if it was too slow and `value` comes from the device's copy. */
  late?: Promise<T>
}

export type Reading = ReturnType<typeof createReading>

/** Reads from the server or, where that takes too long, from the device's copy. */
export function createReading(client: DbClient, isOnline: () => boolean) {
  /** Answers that were too slow to wait for and are still on their way. */
  const overdue = new Set<Promise<unknown>>()
  /** Set while `hearServer` waits for an answer; resolves if that takes too long. */
  let silence: Promise<void> | undefined

  /** Whether data are arriving: what was asked for, or what stands before it in the queue. */
  const isArriving = () => client.heardAt() > Date.now() - ANSWER_MS

  /** Waits `milliseconds` for the answer, and longer while any data are arriving; then fails. */
  function whileArriving<T>(answer: Promise<T>, milliseconds: number): Promise<T> {
    return inTime(answer, milliseconds).catch(error => {
      if (codeOf(error) !== 'velmar/timeout' || !isArriving()) throw error
      return whileArriving(answer, SECOND)
    })
  }

  /**
   * The server's answer if it comes in time, and before `patience` ends; else the device's copy. If there is no copy, it
   * goes on waiting for the server while any data are arriving.
   */
  async function read<T>(
    ask: (reader: DbReader) => Promise<T>,
    patience?: Promise<void>,
  ): Promise<Answer<T>> {
    if (!isOnline()) return { value: await ask(client.cache), fromCache: true }
    const server = ask(client.server)
    const copy = async () => {
      const value = await ask(client.cache)
      // With `patience`, another answer is overdue already, or `hearServer` is watching for one.
      if (!patience) holdIn(overdue, server)
      return { value, fromCache: true, late: server }
    }
    const answer = inTime(server, ANSWER_MS).then(
      value => ({ value, fromCache: false }),
      async error => {
        if (!isUnreachable(error)) throw error
        if (codeOf(error) !== 'velmar/timeout') return { value: await ask(client.cache), fromCache: true }
        return copy().catch(async error => {
          if (!isArriving()) throw error
          return { value: await whileArriving(server, SECOND), fromCache: false }
        })
      },
    )
    return patience ? Promise.race([answer, patience.then(copy).catch(() => answer)]) : answer
  }

  /** Asks only the server, and fails if that doesn't answer. */
  async function readServer<T>(ask: (reader: DbReader) => Promise<T>, milliseconds: number): Promise<T> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    return whileArriving(ask(client.server), milliseconds).catch(failWithoutData)
  }

  /** A save reads several documents in turn: if the server is silent, only the first read waits for it in full. */
  const patienceToSave = () => (overdue.size ? sleep(SILENT_LINE_MS) : undefined)

  /** If the server has been silent since the start, what is only shown comes from the device's copy at once. */
  const patienceToShow = () => silence ?? patienceToSave()

  async function hearServer(path: string, patience: number): Promise<boolean> {
    // Another call is already waiting for the server.
    if (silence) return false
    const heard = untilHeard(path)
    let isSilent = false
    silence = new Promise(settle => {
      inTime(heard, patience).catch(() => {
        isSilent = true
        settle()
      })
    })
    const start = sleep(patience + START_MS)
    await heard
    if (isSilent) await start
    silence = undefined
    return isSilent
  }

  async function untilHeard(path: string): Promise<void> {
    // A refusal is an answer, too. Offline there is no need to ask again: the `online` event tells when to read.
    const isHeard = () =>
      inTime(client.server.doc(path), 10 * SECOND).then(
        () => true,
        error => !isUnreachable(error) || !isOnline(),
      )
    while (!(await isHeard())) await sleep(SECOND)
  }

  return { isOnline, isArriving, whileArriving, read, readServer, patienceToShow, patienceToSave, hearServer }
}
