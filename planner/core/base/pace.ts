import type { StoreApi } from 'zustand/vanilla'

export function sleep(milliseconds: number): Promise<void> {
  return new Promise(resolve => setTimeout(resolve, milliseconds))
}

/** Lets the page render and react to the user. Not by a timer: in a background tab, those run only once a second. */
export function nextTask(): Promise<void> {
  const { port1, port2 } = new MessageChannel()
  return new Promise(resolve => {
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(undefined)
  })
}

/** Waits until the browser has nothing else to do, for work that nobody waits for. */
export function whenIdle(): Promise<unknown> {
  const { requestIdleCallback } = globalThis
  return requestIdleCallback ? new Promise(idle => requestIdleCallback(idle)) : sleep(3000)
}

/** Waits until `isSo` is true of a store's state. */
export async function until<T>(
  { getState, subscribe }: Pick<StoreApi<T>, 'getState' | 'subscribe'>,
  isSo: (state: T) => boolean,
): Promise<void> {
  if (isSo(getState())) return
  await new Promise<void>(resolve => {
    const stop = subscribe(state => {
      if (!isSo(state)) return
      stop()
      resolve()
    })
  })
}

/**
 * Work that brings old documents up to date in the background: one item after the other with a pause after each,
 * and one run at a time. Items that fail are skipped; it ends early once `goesOn` says no.
 */
export function pacedWork<T>(pause: number) {
  let isRunning = false
  return async (items: readonly T[], goesOn: () => boolean, work: (item: T) => Promise<void>) => {
    if (isRunning) return
    isRunning = true
    for (const item of items) {
      if (!goesOn()) break
      await work(item).catch(() => {})
      await sleep(pause)
    }
    isRunning = false
  }
}

/** Runs tasks one after the other. If one fails, the next still runs. */
export function taskQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(task: () => Promise<T>): Promise<T> => {
    const turn = last.then(task, task)
    last = turn
    return turn
  }
}

/** Keeps `promise` in the set `others` until it settles, and returns it. */
export function holdIn<T>(others: Set<Promise<unknown>>, promise: Promise<T>): Promise<T> {
  others.add(promise)
  const end = () => void others.delete(promise)
  promise.then(end, end)
  return promise
}

/** Runs a task for every item, at most `limit` of them at once; fails with the first failure. */
export async function eachOf<T>(items: readonly T[], limit: number, task: (item: T) => Promise<void>) {
  // All workers take their items from this one iterator, so each item is taken once.
  const waiting = items.values()
  const worker = async () => {
    for (const item of waiting) await task(item)
  }
  await Promise.all(Array.from({ length: limit }, worker))
}

/** The items in their order, `size` at a time. */
export function batchesOf<T>(items: readonly T[], size: number): T[][] {
  return Array.from({ length: Math.ceil(items.length / size) }, (_, i) =>
    items.slice(i * size, (i + 1) * size),
  )
}
