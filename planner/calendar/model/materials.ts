import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { readLocalJson, writeLocal } from '../../../common/local-storage.ts'
import { numberOf, recordOf, type StoredRecord } from '../../core/base/stored.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { useApp } from '../../core/profile/context.ts'
import { loadSessionBlocks } from '../../core/sessions/session-blocks.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { largestCounts } from '../../core/sessions/session-summary.ts'
import type { CalendarSession } from './placed-sessions.ts'

/**
 * The material that the coach has to bring. Session summaries saved by earlier versions of the app lack it. It is then
 * counted once, from the session's exercises, and kept on the device.
 */

type Counts = ReadonlyMap<string, number>
type CountedSession = Pick<CalendarSession, 'tid' | 'savedAt' | 'matl'>

interface MaterialTotals {
  /** The most that any one of the sessions needs of each material. */
  readonly totals: Counts
  /** Some sessions' material is still being counted. */
  readonly pending: boolean
}

interface Entry {
  readonly tree: string
  readonly savedAt: number
  /** Absent while the blocks are being read. */
  counts: Counts | undefined
}

const LOCAL_KEY = 'velmar_wkm'
const LOADS_AT_ONCE = 2

const materialCache = new Map<string, Entry>()
const materialQueue: (() => Promise<void>)[] = []
let loadsRunning = 0
/** Rises with each session that has been read, so that components show the new totals. */
const loadsEnded = createStore(() => 0)

export function useMaterialTotals(sessions: readonly CountedSession[]): MaterialTotals {
  useStore(loadsEnded)
  return materialTotals(useApp().store, sessions)
}

export function materialTotals(store: CloudStore, sessions: readonly CountedSession[]): MaterialTotals {
  const totals = new Map<string, number>()
  let pending = false
  let local: StoredRecord | undefined
  const kept = () => (local ??= readMaterialCache())
  for (const session of sessions) {
    const counts = session.matl ? Object.entries(session.matl) : entryOf(store, session, kept).counts
    pending ||= !counts
    for (const [name, count] of counts ?? []) totals.set(name, Math.max(totals.get(name) ?? 0, count))
  }
  return { totals, pending }
}

function entryOf(store: CloudStore, { tid, savedAt }: CountedSession, kept: () => StoredRecord): Entry {
  const { tree } = getSessionStore()
  const cached = materialCache.get(tid)
  if (cached?.tree === tree && cached.savedAt === savedAt) return cached

  const { s, m } = recordOf(kept()[tid])
  const entry: Entry = { tree, savedAt, counts: s === savedAt ? countsOf(m) : undefined }
  materialCache.set(tid, entry)
  if (!entry.counts) {
    materialQueue.push(() => countMaterials(store, tid, entry))
    setTimeout(loadQueuedMaterials)
  }
  return entry
}

function loadQueuedMaterials(): void {
  while (loadsRunning < LOADS_AT_ONCE && materialQueue.length) {
    loadsRunning++
    void materialQueue.shift()!().then(() => {
      loadsRunning--
      loadsEnded.setState(ended => ended + 1)
      loadQueuedMaterials()
    })
  }
}

/** A session that can't be read counts as one without material. */
async function countMaterials(store: CloudStore, sessionId: string, entry: Entry): Promise<void> {
  const blocks = await loadSessionBlocks(store, entry.tree, sessionId).catch(() => undefined)
  entry.counts = largestCounts(blocks ?? [])
  // After a sign-out nothing of the account is to stay on the device.
  if (!blocks || getSessionStore().tree !== entry.tree) return
  const kept = { s: entry.savedAt, m: Object.fromEntries(entry.counts) }
  writeLocal(LOCAL_KEY, JSON.stringify({ ...readMaterialCache(), [sessionId]: kept }))
}

function readMaterialCache(): StoredRecord {
  return recordOf(readLocalJson(LOCAL_KEY))
}

function countsOf(stored: unknown): Counts {
  return new Map(Object.entries(recordOf(stored)).map(([name, count]) => [name, numberOf(count)]))
}
