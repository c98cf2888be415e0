import type { DBSchema, IDBPDatabase, IDBPObjectStore } from 'idb'
import { deviceDatabase } from '../../../common/device-database.ts'
import { heldNames, holdName } from '../base/held.ts'
import type { StoredRecord } from '../base/stored.ts'
import { inTime } from '../cloud/waiting-times.ts'

/**
 * Keeps on the device all work that the cloud doesn't have yet: what is unsaved in an editor, what is being drawn for an
 * exercise, and changes of the profiles that are still to be written. A phone may end the page, or the whole browser, at
 * any time.
 */

/**
 * Whose data the work is on (mostly the path of a profile's tree), who does it (a profile or a kind of editor), and a name
 * for this piece of work.
 */
export type WorkKey = [owner: string, profile: string, name: string]

/** Named after what was first kept here. */
interface Tables extends DBSchema {
  drawings: { key: WorkKey; value: StoredRecord }
}

const device = deviceDatabase<Tables, never>('velmar-norba-drawings', database => {
  database.createObjectStore('drawings')
})

/** Nothing when the device keeps none, or refuses. */
export function readWork(key: WorkKey): Promise<StoredRecord | undefined> {
  return read(database => database.get('drawings', key))
}

/**
 * The unsaved work that pages left behind when they ended: no window has it open any more. Limited to one owner, and to
 * one profile or kind of editor. Each piece comes with its key.
 */
export async function abandonedWorks(
  owner: string,
  profile: string,
  patience?: number,
): Promise<[WorkKey, StoredRecord][]> {
  const all = below(owner, profile)
  const reading = async (database: IDBPDatabase<Tables>) => {
    const { store } = database.transaction('drawings')
    return Promise.all([store.getAllKeys(all), store.getAll(all)])
  }
  const [keys = [], works = []] = (await read(reading, patience)) ?? []
  const held = await heldNames()
  return keys.flatMap((key, at) => (held.has(nameOf(key)) ? [] : [[key, works[at]!]]))
}

/** Marks this work as open, until the returned function is called or the page ends. */
export function markAsOpen(key: WorkKey): () => void {
  return holdName(nameOf(key))
}

const nameOf = (key: WorkKey) => `velmar-norba ${key.join(' ')}`

/**
 * Stores a piece of work, or deletes it, and deletes others that have become part of it (`takenIn`). In one step: none is
 * lost before its successor is stored. Returns whether it is done; on a full device it isn't.
 */
export function keepWork(
  key: WorkKey,
  work: StoredRecord | undefined,
  takenIn: readonly WorkKey[] = [],
): Promise<boolean> {
  const writing = device.write('drawings', works =>
    Promise.all([
      work ? works.put(work, key) : works.delete(key),
      ...takenIn.map(other => works.delete(other)),
    ]),
  )
  return inTime(writing, LARGE_MS).catch(() => false)
}

export async function dropWork(key: WorkKey): Promise<void> {
  await keepWork(key, undefined)
}

/** Drops all work of an owner, or only that of one profile or kind of editor. */
export async function dropWorkOf(owner: string, profile?: string): Promise<void> {
  await device.write('drawings', works => works.delete(profile ? below(owner, profile) : below(owner)))
}

/** Lets `change` read and write all kept work in one step. Returns whether it is done. */
export function changeWorks(
  change: (works: IDBPObjectStore<Tables, ['drawings'], 'drawings', 'readwrite'>) => Promise<unknown>,
): Promise<boolean> {
  return device.change('drawings', change)
}

/** A device that doesn't answer must not keep anybody waiting. */
const DEVICE_ANSWER_MS = 1500
/** For reading or writing all that an editor holds. That may be large, but nobody waits for it. */
export const LARGE_MS = 10_000

function read<T>(
  call: (database: IDBPDatabase<Tables>) => Promise<T>,
  patience = DEVICE_ANSWER_MS,
): Promise<T | undefined> {
  const answer = device.openDatabase().then(database => database && call(database))
  return inTime(answer, patience).catch(() => undefined)
}

/** All keys that begin with `start`: the database sorts lists, such as the last `[]`, after every text. */
function below(...start: string[]): IDBKeyRange {
  return IDBKeyRange.bound(start, [...start, []])
}
