import type { DBSchema, IDBPDatabase, IDBPObjectStore } from 'idb'
import { deviceDatabase } from '../../../common/device-database.ts'
import { heldNames, hold } from '../base/held.ts'
import type { StoredRecord } from '../base/stored.ts'
import { inTime } from '../cloud/line.ts'

/**
 * The one home of work that the cloud doesn't have yet: what is unsaved in an editor, what is being drawn for an exercise,
 * and what is still to be written of the profiles. A phone may end the page, or the whole browser.
 */

/** Whose it is (mostly a tree), the profile at work or the kind of editor, and a name for the piece of work. */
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
 * What was cut off of an owner's work by one profile, or in one kind of editor, by its keys: all that nobody is at any more,
 * in whatever window.
 */
export async function cutOffWorks(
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

/** Says that somebody is at this work, until the answer is called or the page ends. */
export function holdWork(key: WorkKey): () => void {
  return hold(nameOf(key))
}

const nameOf = (key: WorkKey) => `velmar-norba ${key.join(' ')}`

/**
 * Keeps a piece of work, or drops it, and with it others that it has taken in: all of that or nothing, so that none goes
 * before its successor is there. Answers whether it is done; on a full device it isn't.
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

/** All that a tree or an account has there, or of it what one profile or kind of editor has. */
export async function dropWorkOf(owner: string, profile?: string): Promise<void> {
  await device.write('drawings', works => works.delete(profile ? below(owner, profile) : below(owner)))
}

/** Changes what is kept as a whole, in one step. */
export function changeWorks(
  change: (works: IDBPObjectStore<Tables, ['drawings'], 'drawings', 'readwrite'>) => Promise<unknown>,
): Promise<boolean> {
  return device.change('drawings', change)
}

/** A device that doesn't answer must not keep anybody waiting. */
const ANSWER_MS = 1500
/** Nobody waits for all that an editor holds. */
export const LARGE_MS = 10_000

function read<T>(
  call: (database: IDBPDatabase<Tables>) => Promise<T>,
  patience = ANSWER_MS,
): Promise<T | undefined> {
  const answer = device.connected().then(database => database && call(database))
  return inTime(answer, patience).catch(() => undefined)
}

/** Every key that begins so: lists come after every text. */
function below(...start: string[]): IDBKeyRange {
  return IDBKeyRange.bound(start, [...start, []])
}
