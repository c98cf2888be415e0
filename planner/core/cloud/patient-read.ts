import { sleep } from '../base/pace.ts'
import { isWithoutData } from './cloud-error.ts'
import { inTime, LONGEST_WAIT_MS } from './line.ts'

/** How long the server is asked depends on what is read for. */

/** A document, or a collection. */
interface Asked<T> {
  get(): Promise<T>
  getToldByServer(milliseconds: number): Promise<T>
  getFromCache(): Promise<T>
}

const LOOK_MS = 3000

/** What a save builds on, as far as the device finds out soon: it doesn't depend on the network. */
export function readToSave<T>(asked: Asked<T>): Promise<T> {
  return inTime(asked.getToldByServer(LOOK_MS), LOOK_MS).catch(() => asked.getFromCache())
}

/** What has become of something on the screen: only the server knows that, and nobody waits for it. */
export function readNews<T>(asked: Asked<T>): Promise<T> {
  return asked.getToldByServer(60_000)
}

/**
 * What somebody waits for in front of the screen: the device's copy, if it has one, when the server takes longer than a
 * look. Else the server is asked again for some seconds.
 */
export function readToOpen<T>(asked: Omit<Asked<T>, 'getToldByServer'>): Promise<T> {
  const answer = askThroughBreaks(asked.get)
  const copy = sleep(LOOK_MS).then(asked.getFromCache)
  return Promise.race([answer, copy.catch(() => answer)])
}

/** A line that falls for a moment ends what was asked on it, or holds it up: the database's client waits up to 15 s. */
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
