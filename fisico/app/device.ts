import type { DBSchema, IDBPObjectStore } from 'idb'
import { deviceDatabase } from '../../common/device-database.ts'
import { readLocal } from '../../common/local-storage.ts'
import type { FigureSheet } from '../engine/sheet.ts'

/** The device's database: the sheets that the user has saved, and drafts of the open ones. Settings are in local storage. */
export const device = deviceDatabase<Tables, 'library'>('velmar-fisico', database => {
  database.createObjectStore('kept')
})

interface Tables extends DBSchema {
  kept: { key: 'library' | DraftKey | EarlierKey; value: unknown }
}

export type KeptStore = IDBPObjectStore<Tables, ['kept'], 'kept', 'readwrite'>

type DraftKey = ['draft', string]

/** The sheet that a window has open, saved or not. */
export interface Draft {
  window: string
  /** When the draft was stored. */
  at: number
  sheet: FigureSheet
  /** The sheet's content when it was last opened or saved. */
  madeFrom: string
  /** The user has chosen to leave without saving the changes. */
  isGivenUp?: boolean
}

/** Keys of earlier versions of the app in local storage. In this database, they hold what was last taken over from there. */
type EarlierKey = 'velmar-fisico-lib' | 'velmar-fisico-draft'

/**
 * Returns the entries that earlier versions of the app have left in local storage, except those already taken over. They
 * stay there, since an earlier version may still be open in another tab. If the browser is killed, local storage may fall
 * back to an older state: older entries may then be returned again.
 */
export async function takeEarlier(kept: KeptStore, key: EarlierKey): Promise<unknown[]> {
  const text = readLocal(key) ?? ''
  const before = (await kept.get(key)) ?? ''
  if (text === before) return []
  await kept.put(text, key)
  const known = new Set(entriesOf(before).map(entry => JSON.stringify(entry)))
  return entriesOf(text).filter(entry => !known.has(JSON.stringify(entry)))
}

/** The entries of a stored list, or the one that was stored alone. */
export function entriesOf(text: unknown): unknown[] {
  try {
    return [JSON.parse(String(text || '[]'))].flat()
  } catch {
    return []
  }
}
