import { groupsOf } from '../../core/base/group-by.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import { type Block, serializeBlock } from '../../core/blocks/block.ts'
import { inTime, LONGEST_WAIT_MS } from '../../core/cloud/line.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type ExerciseUse,
  findExerciseUses,
  pushExerciseEdits,
  saveExerciseChange,
} from '../../core/exercises/exercise-library.ts'

/** A session's block is a copy of its library exercise: a change goes further only where the coach sends it. */
export interface SyncItem {
  /** The library exercise. */
  readonly xid: string
  /** The block that carries the change. */
  readonly b: Block
  /** The block before it. */
  readonly was: Block
  /** The name under which the library keeps it. */
  readonly nn: string
  /** The library has something else by now where the block was changed: that would be replaced. */
  readonly differs?: boolean
  /** Where sessions use it, once that has been looked up. */
  readonly sess: readonly SessionUse[]
}

export interface SessionUse extends Omit<ExerciseUse, 'block'> {
  /** The session's own is not as the exercise was before the change. */
  readonly differs: boolean
}

export function sharedText(block: Block): string {
  return stableJson(sharedFields(block))
}

/** Minutes and repetitions are each session's own. */
export function sharedFields(block: Block): Record<string, unknown> {
  const { ord, name, xid, dur, vars, ...shared } = serializeBlock(block, 0)
  return shared
}

/** Whether there is anything to tell the library, or other sessions. */
export function isChanged(block: Block, seen: Block | undefined): boolean {
  return !seen || libraryNameOf(seen) !== libraryNameOf(block) || sharedText(seen) !== sharedText(block)
}

export function libraryNameOf(block: Block): string {
  return block.name.trim() || 'Ejercicio'
}

/**
 * Does to library exercises what was changed of them in a session; whatever else has become of them since stays, and so do
 * their minutes and repetitions. Answers what they are now, by their ids.
 */
export async function updateLibrary(
  store: CloudStore,
  tree: string,
  items: readonly SyncItem[],
): Promise<Map<string, Block>> {
  const saved = new Map<string, Block>()
  // Together: on a slow line each may take its time. Two blocks of one exercise follow each other.
  await Promise.all(
    groupsOf(items, item => item.xid).map(async blocks => {
      for (const { xid, b, was, nn } of blocks) {
        const seen = { ...was, name: '', xid: undefined }
        const made = { ...b, name: nn, dur: was.dur, vars: was.vars, xid: undefined }
        saved.set(xid, await saveExerciseChange(store, tree, xid, seen, made))
      }
    }),
  )
  return saved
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
  const uses = await inTime(findExerciseUses(store, tree, ids, exceptSessionId), LONGEST_WAIT_MS)
  // Two blocks may link one exercise: each gets uses of its own, to be chosen apart.
  const used = items.map(item => {
    const was = sharedText(item.was)
    const own = uses.filter(({ xid }) => xid === item.xid)
    return { ...item, sess: own.map(({ block, ...use }) => ({ ...use, differs: sharedText(block) !== was })) }
  })
  return used.filter(item => item.sess.length)
}

/** Writes each item into its uses. */
export function updateSessions(store: CloudStore, tree: string, items: readonly SyncItem[]): Promise<void> {
  const edits = items.map(({ xid, b, nn, sess }) => ({ xid, b: { ...b, name: b.name || nn }, targets: sess }))
  return pushExerciseEdits(store, tree, edits)
}
