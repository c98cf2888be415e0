import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { StoredRecord } from '../base/stored.ts'
import { inTime } from '../cloud/line.ts'

/**
 * Work that the cloud doesn't have yet, kept on the device: a phone may end the page. Here lies what is being drawn for an
 * exercise, and what else local storage has no room for, or must outlive a browser that is killed: local storage comes to
 * the disk up to a minute later.
 */

/** Whose it is (mostly a tree), the profile at work, and a name for the piece of work. */
export type WorkKey = readonly [owner: string, profile: string, name: string]

/** Named after what was first kept here. */
interface Tables extends DBSchema {
  drawings: { key: [string, string, string]; value: StoredRecord }
}

/** Nothing when the device keeps none, or refuses. */
export function readWork(key: WorkKey): Promise<StoredRecord | undefined> {
  return onDevice(device => device.get('drawings', [...key]))
}

/** Answers whether it is kept. On a full device the one before stays. */
export async function keepWork(key: WorkKey, work: StoredRecord): Promise<boolean> {
  return !!(await onDevice(device => device.put('drawings', work, [...key]), KEEP_MS))
}

export async function dropWork(key: WorkKey): Promise<void> {
  await onDevice(device => device.delete('drawings', [...key]))
}

/** For a tree, or an account, whose data are deleted. */
export async function dropWorkOf(owner: string): Promise<void> {
  // Lists come after every text.
  await onDevice(device => device.delete('drawings', IDBKeyRange.bound([owner], [owner, []])))
}

/** A device that doesn't answer must not keep anybody waiting. */
const ANSWER_MS = 1500
/** Nobody waits for a large one to be written. */
const KEEP_MS = 10_000

/** A connection for each call: browsers close those that last. They are served in the order of the calls. */
async function onDevice<T>(
  call: (device: IDBPDatabase<Tables>) => Promise<T>,
  patience = ANSWER_MS,
): Promise<T | undefined> {
  try {
    const opening = openDB<Tables>('velmar-norba-drawings', 1, {
      upgrade: device => void device.createObjectStore('drawings'),
    })
    const answer = opening.then(device => call(device).finally(() => device.close()))
    return await inTime(answer, patience)
  } catch {
    return
  }
}
