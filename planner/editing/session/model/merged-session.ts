import { sortBlocksByPart } from '../../../core/blocks/block.ts'
import { seenBlock } from '../../../core/blocks/seen-block.ts'
import { mergeFields, stillSeen } from '../../../core/trees/list-changes.ts'
import { headerOf, type SessionEditorState } from './session-state.ts'

/**
 * Applies the changes from `seen` to `made` to the session as it is `stored` now: a save may have added to it, or another
 * device may have changed it. An exercise that was changed here stays, even if another device has deleted it.
 */
export function mergedSession(
  stored: SessionEditorState,
  seen: SessionEditorState,
  made: SessionEditorState,
): SessionEditorState {
  const own = new Map(made.blocks.map(block => [block.id, block]))
  const storedById = new Map(stored.blocks.map(block => [block.id, block]))
  // `seenBlock` and `stillSeen` keep what was changed here, even if another device has deleted it.
  const blocks = seen.blocks.map(block => seenBlock(block, storedById.get(block.id), own.get(block.id)))
  const stillThere = stillSeen(blocks, stored.blocks, made.blocks)
  // Blocks that were recovered while the session couldn't be read aren't in `seen`. Their stored versions are added to it:
  // otherwise the merge would drop the recovered ones.
  const wasSeen = new Set(seen.blocks.map(({ id }) => id))
  const recovered = stored.blocks.filter(({ id }) => own.has(id) && !wasSeen.has(id))
  // If two devices have given the session different days, it keeps both, and this editor goes on with its own.
  const hasOwnDay = stored.pid !== seen.pid && new Set([stored.date, seen.date, made.date]).size === 3
  // If the other device has taken the session off its day, that calendar place is gone, or now belongs to a copy.
  const pid = stored.pid && seen.pid
  const base = hasOwnDay ? { ...stored, ...headerOf(seen), pid } : stored
  const merged = mergeFields(base, { ...seen, blocks: [...stillThere, ...recovered] }, made)
  return { ...merged, blocks: sortBlocksByPart(merged.blocks) }
}
