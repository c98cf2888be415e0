import { groupsOf } from '../../core/base/group-by.ts'
import type { Block } from '../../core/blocks/block.ts'
import { libraryNameOf, replacesOther, sharedText } from '../../core/blocks/shared-fields.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type ExerciseUse,
  findExerciseUses,
  pushExerciseEdits,
  saveExerciseChange,
} from '../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../core/exercises/exercise-store.ts'

/**
 * A changed exercise, about which the coach is asked. A session's block is a copy of its library exercise: a change reaches
 * the library and other sessions only where the coach wants it.
 */
export interface SyncItem {
  /** The library exercise. */
  readonly xid: string
  /** The block after the change. */
  readonly b: Block
  /** The block before the change. */
  readonly was: Block
  /** The exercise's name in the library: the new one, if the change renames it. */
  readonly nn: string
  /** The library's exercise when the coach was asked. */
  readonly inLibrary?: Block
  /** The change may replace something in the library that the coach wants to keep, so it isn't ticked at first. */
  readonly differs?: boolean
  /** Where sessions use it, once that has been looked up. */
  readonly sess: readonly SessionUse[]
}

export interface SessionUse extends ExerciseUse {
  /** The session's copy is neither like the block before the change nor like the library's exercise. */
  readonly differs: boolean
}

/**
 * Makes the changes of a session's blocks in their library exercises, too, except for minutes and repetitions. An exercise
 * is left alone if the same fields have been changed in it since the coach was asked. Returns the saved ones, by their ids.
 */
export async function updateLibrary(
  store: CloudStore,
  tree: string,
  items: readonly SyncItem[],
): Promise<Map<string, Block>> {
  const saved = new Map<string, Block>()
  // All at once, since each may take long on a slow connection; but blocks of the same exercise one after the other.
  await Promise.all(
    groupsOf(items, item => item.xid).map(async blocks => {
      for (const { xid, b, was, nn, inLibrary: agreed = was } of blocks) {
        const isRenamed = libraryNameOf(b) !== libraryNameOf(was)
        const listed = getExerciseStore().exs.find(({ id }) => id === xid)
        const name = listed?.name ?? nn
        const seen = { ...was, name, xid: undefined }
        const made = { ...b, name: isRenamed ? nn : name, dur: was.dur, vars: was.vars, xid: undefined }
        // The exercise is left alone if it was deleted, or if another device has changed the same fields. But what the block
        // before this one has written may be replaced.
        const stays = (stored: Block) => !saved.has(xid) && (!listed || replacesOther(stored, was, b, agreed))
        const block = await saveExerciseChange(store, tree, xid, seen, made, stays)
        if (block) saved.set(xid, block)
      }
    }),
  )
  return saved
}

/** The message if it can't be found out which sessions use an exercise. */
export const USES_UNKNOWN = 'No se pudieron comprobar las otras sesiones: siguen como estaban.'

/** Returns the items whose exercise is used in sessions, with those uses. Fails if that can't be found out. */
export async function withUses(
  store: CloudStore,
  tree: string,
  items: readonly SyncItem[],
  exceptSessionId?: string,
): Promise<SyncItem[]> {
  if (!items.length) return []
  const ids = items.map(item => item.xid)
  const uses = await findExerciseUses(store, tree, ids, exceptSessionId)
  // Two blocks may be linked to the same exercise. Each gets its own list of uses, so that the coach can choose for each.
  const used = items.map(item => {
    const before = [item.was, item.inLibrary ?? item.was].map(sharedText)
    const own = uses.filter(({ xid }) => xid === item.xid)
    return { ...item, sess: own.map(use => ({ ...use, differs: !before.includes(sharedText(use.block)) })) }
  })
  return used.filter(item => item.sess.length)
}

/** Writes the exercises into the sessions that use them. Returns the uses left alone, as they have changed meanwhile. */
export function updateSessions(
  store: CloudStore,
  tree: string,
  items: readonly SyncItem[],
): Promise<ExerciseUse[]> {
  const edits = items.map(({ xid, b, nn, sess }) => ({ xid, b: { ...b, name: b.name || nn }, targets: sess }))
  return pushExerciseEdits(store, tree, edits)
}
