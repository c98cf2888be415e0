import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import type { StoredRecord } from '../base/stored.ts'
import { inTime } from '../cloud/store.ts'

/**
 * What is being drawn for an exercise, kept on the device until the exercise has it: a phone may end the page. Not in
 * local storage, where a large board would take the room of the editors' unsaved texts. Those of them that are too large
 * for it lie here too, and what must outlive a browser that is killed: local storage comes to the disk up to a minute
 * later.
 */

/** The tree of the exercise, the profile at work, and a name for the piece of work. */
export type DrawingKey = readonly [tree: string, profile: string, name: string]

interface Tables extends DBSchema {
  drawings: { key: [string, string, string]; value: StoredRecord }
}

/** Nothing when the device keeps none, or refuses. */
export function readDrawing(key: DrawingKey): Promise<StoredRecord | undefined> {
  return inDrawings(drawings => drawings.get('drawings', [...key]))
}

/** Answers whether it is kept. On a full device the one before stays. */
export async function keepDrawing(key: DrawingKey, drawing: StoredRecord): Promise<boolean> {
  return !!(await inDrawings(drawings => drawings.put('drawings', drawing, [...key]), KEEP_MS))
}

export async function dropDrawing(key: DrawingKey): Promise<void> {
  await inDrawings(drawings => drawings.delete('drawings', [...key]))
}

/** For a tree whose data are deleted. */
export async function dropDrawingsOf(tree: string): Promise<void> {
  // Lists come after every text.
  await inDrawings(drawings => drawings.delete('drawings', IDBKeyRange.bound([tree], [tree, []])))
}

/** A device that doesn't answer must not keep anybody waiting. */
const ANSWER_MS = 1500
/** Nobody waits for a large one to be written. */
const KEEP_MS = 10_000

/** A connection for each call: browsers close those that last. They are served in the order of the calls. */
async function inDrawings<T>(
  call: (drawings: IDBPDatabase<Tables>) => Promise<T>,
  patience = ANSWER_MS,
): Promise<T | undefined> {
  try {
    const opening = openDB<Tables>('velmar-norba-drawings', 1, {
      upgrade: database => void database.createObjectStore('drawings'),
    })
    const answer = opening.then(drawings => call(drawings).finally(() => drawings.close()))
    return await inTime(answer, patience)
  } catch {
    return
  }
}
