import { sleep } from '../base/pace.ts'
import { numberOf, recordOf } from '../base/stored.ts'
import { isWithoutData } from './cloud-error.ts'
import type { CollectionSnapshot, DocHandle, DocSnapshot } from './store.ts'
import { ANSWER_MS, inTime, LONGEST_WAIT_MS } from './waiting-times.ts'

/** Reads that differ in how long they wait for the server, by what the answer is for. */

/** A document, or a collection. */
interface Asked<T> {
  get(): Promise<T>
  getToldByServer(milliseconds: number): Promise<T>
  getFromCache(): Promise<T>
}

const SHORT_WAIT_MS = 3000

/** Reads what a save builds on: after a moment the device's copy will do, as saving must not depend on the network. */
export function readToSave<T>(asked: Asked<T>): Promise<T> {
  return inTime(asked.getToldByServer(SHORT_WAIT_MS), SHORT_WAIT_MS).catch(() => asked.getFromCache())
}

/** Reads the latest version of what an editor shows. Only the server has that, and nobody waits for it. */
export function readNews<T>(asked: Asked<T>): Promise<T> {
  return asked.getToldByServer(60_000)
}

/**
 * Reads what the user waits to see: the device's copy, if the server takes longer than `SHORT_WAIT_MS`. Without a copy, a
 * server that can't be reached is asked again for some seconds.
 */
export function readToOpen<T>(asked: Omit<Asked<T>, 'getToldByServer'>): Promise<T> {
  const answer = askThroughBreaks(asked.get)
  const copy = sleep(SHORT_WAIT_MS).then(asked.getFromCache)
  return Promise.race([answer, copy.catch(() => answer)])
}

/**
 * Returns the latest version of what was `opened`, to print it or to copy it elsewhere: an old version would stay there. If
 * `opened` came from the device's copy, and its `item` in the list was saved later, this waits up to 5 s more for the
 * server. `meanwhile` is called before this wait, to show what was `opened`.
 */
export async function latestOf<T extends DocSnapshot | CollectionSnapshot>(
  opened: T,
  { getToldByServer }: Pick<Asked<T>, 'getToldByServer'>,
  item: DocHandle,
  meanwhile?: (copy: T) => void,
): Promise<T> {
  if (!opened.fromCache || !(await isOlder(opened, item))) return opened
  meanwhile?.(opened)
  const rest = ANSWER_MS - SHORT_WAIT_MS
  return inTime(getToldByServer(rest), rest).catch(() => opened)
}

/**
 * Whether the item in the list was saved after this copy of its content. Compares with the earlier of the item's stamp and
 * `savedAt`: marking the item as a favourite renews its stamp, though the content stays the same.
 */
async function isOlder(copy: DocSnapshot | CollectionSnapshot, item: DocHandle): Promise<boolean> {
  const listed = await item.getFromCache().catch(() => undefined)
  if (!listed) return false
  const stamps = ('docs' in copy ? copy.docs : [copy]).map(({ stamp }) => stamp || Number.POSITIVE_INFINITY)
  return Math.max(...stamps) < Math.min(listed.stamp, numberOf(recordOf(listed.data()).savedAt))
}

/** Asks up to six times, since a short break in the connection ends a request, or delays it by up to 15 s. */
async function askThroughBreaks<T>(ask: () => Promise<T>): Promise<T> {
  const end = Date.now() + LONGEST_WAIT_MS
  for (let times = 1; ; times++) {
    const isLast = times === 6 || Date.now() >= end
    try {
      return await ask()
    } catch (error) {
      if (isLast || !isWithoutData(error)) throw error
    }
    await sleep(1000)
  }
}
