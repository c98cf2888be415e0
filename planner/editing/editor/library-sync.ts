import type { Block } from '../../core/blocks/block.ts'
import { inTime, LONGEST_WAIT_MS } from '../../core/cloud/line.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type ExerciseUse,
  findExerciseUses,
  pushExerciseEdits,
  readExerciseToSave,
  saveExercise,
} from '../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../core/exercises/exercise-store.ts'

/** A session's block is a copy of its library exercise: a change goes further only where the coach sends it. */
export interface SyncItem {
  /** The library exercise. */
  readonly xid: string
  /** The block that carries the change. */
  readonly b: Block
  /** The name under which the library keeps it. */
  readonly nn: string
  /** Where sessions use it, once that has been looked up. */
  readonly sess: readonly ExerciseUse[]
}

/** Gives library exercises a session's version; their minutes and repetitions stay their own. */
export async function updateLibrary(store: CloudStore, tree: string, items: readonly SyncItem[]) {
  // Together: on a slow line each may take its time.
  const stored = await Promise.all(items.map(({ xid }) => readExerciseToSave(store, tree, xid)))
  for (const [at, { xid, b, nn }] of items.entries()) {
    const { dur } = getExerciseStore().exs.find(exercise => exercise.id === xid) ?? b
    const { vars } = stored[at] ?? b
    await saveExercise(store, tree, { ...b, name: nn, xid: undefined, dur, vars }, xid)
  }
}

/** For when it can't be found out which sessions use an exercise. */
export const USES_UNKNOWN = 'No se pudieron comprobar las otras sesiones: siguen como estaban.'

/** The items that sessions use, with those uses. Fails when that can't be found out, or takes too long. */
export async function withUses(
  store: CloudStore,
  tree: string,
  items: readonly SyncItem[],
  exceptSessionId?: string,
): Promise<SyncItem[]> {
  if (!items.length) return []
  const ids = items.map(item => item.xid)
  const search = findExerciseUses(store, tree, ids, exceptSessionId)
  const uses = await inTime(search, LONGEST_WAIT_MS)
  // Two blocks may link one exercise: each gets uses of its own, to be chosen apart.
  return items
    .map(item => ({ ...item, sess: structuredClone(uses.get(item.xid) ?? []) }))
    .filter(item => item.sess.length)
}

/** Writes each item into its uses. */
export function updateSessions(store: CloudStore, tree: string, items: readonly SyncItem[]): Promise<void> {
  const edits = items.map(({ xid, b, nn, sess }) => ({ xid, b: { ...b, name: b.name || nn }, targets: sess }))
  return pushExerciseEdits(store, tree, edits)
}
