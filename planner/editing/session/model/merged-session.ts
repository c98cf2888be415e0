import { sortBlocksByPart } from '../../../core/blocks/block.ts'
import { seenBlock } from '../../../core/blocks/seen-block.ts'
import { stillSeen, withFields } from '../../../core/trees/list-changes.ts'
import { headerOf, type SessionEditorState } from './session-state.ts'

/**
 * What was made of the session that was `seen`, done to what that has become: what a save has added, or another device has
 * changed. An exercise that was changed here outlives its deletion there.
 */
export function mergedSession(
  stored: SessionEditorState,
  seen: SessionEditorState,
  made: SessionEditorState,
): SessionEditorState {
  const own = new Map(made.blocks.map(block => [block.id, block]))
  const byNow = new Map(stored.blocks.map(block => [block.id, block]))
  const blocks = seen.blocks.map(block => seenBlock(block, byNow.get(block.id), own.get(block.id)))
  const wereThere = stillSeen(blocks, stored.blocks, made.blocks)
  // Recovered over a session that couldn't be read: nobody knows what it was made of, and it is not to be lost.
  const wasSeen = new Set(seen.blocks.map(({ id }) => id))
  const isRecovered = stored.blocks.filter(({ id }) => own.has(id) && !wasSeen.has(id))
  // A day that was chosen here is another one than the session got elsewhere: it has both.
  const hasOwnDay = stored.pid !== seen.pid && new Set([stored.date, seen.date, made.date]).size === 3
  const there = hasOwnDay ? { ...stored, ...headerOf(seen) } : stored
  const merged = withFields(there, { ...seen, blocks: [...wereThere, ...isRecovered] }, made)
  return { ...merged, blocks: sortBlocksByPart(merged.blocks) }
}
