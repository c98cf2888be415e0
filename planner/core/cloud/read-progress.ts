import type { DbDoc } from './db-client.ts'

export const SYNC_KEY_PREFIX = 'velmar-sync-'

/** How far the device's copy of each large collection is known to agree with the server. It outlives the page. */
export function createReadProgress(storage: Pick<Storage, 'getItem' | 'setItem'> | null = deviceStorage()) {
  function read(key: string): number {
    try {
      return Number(storage?.getItem(SYNC_KEY_PREFIX + key)) || 0
    } catch {
      return 0
    }
  }

  function write(key: string, time: number): void {
    try {
      storage?.setItem(SYNC_KEY_PREFIX + key, String(time))
    } catch {
      // The storage is full or blocked, so the older time stays. That only costs more reading.
    }
  }

  /**
   * Every change with an earlier stamp is in the cache. The newest cached stamp would not do: it may be that of the
   * device's own write, which says nothing of what others wrote before it.
   */
  const askedUpTo = (collection: string) => read(`stamp-${collection}`)

  return {
    /** By the device's clock; 0 for never. */
    lastFullRead: (collection: string) => read(collection),
    noteFullRead: (collection: string) => write(collection, Date.now()),
    askedUpTo,
    /** Takes the server's answer to a full read, or to the query from `askedUpTo` on. */
    noteAnswer(collection: string, docs: readonly DbDoc[]): void {
      const newest = docs.reduce((latest, doc) => (doc.pending ? latest : Math.max(latest, doc.stamp)), 0)
      if (newest > askedUpTo(collection)) write(`stamp-${collection}`, newest)
    },
  }
}

function deviceStorage(): Storage | null {
  try {
    return globalThis.localStorage
  } catch {
    return null
  }
}
