import { sameJson } from '../../../core/base/same-json.ts'
import { sortBlocksByPart } from '../../../core/blocks/block.ts'
import { withFields } from '../../../core/trees/list-changes.ts'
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
  const isThere = new Set(stored.blocks.map(({ id }) => id))
  const own = new Map(made.blocks.map(block => [block.id, block]))
  const isUntouched = seen.blocks.filter(block => isThere.has(block.id) || sameJson(block, own.get(block.id)))
  // Recovered over a session that couldn't be read: nobody knows what it was made of, and it is not to be lost.
  const wasSeen = new Set(seen.blocks.map(({ id }) => id))
  const isRecovered = stored.blocks.filter(({ id }) => own.has(id) && !wasSeen.has(id))
  // A day that was chosen here is another one than the session got elsewhere: it has both.
  const hasOwnDay = stored.pid !== seen.pid && new Set([stored.date, seen.date, made.date]).size === 3
  const there = hasOwnDay ? { ...stored, ...headerOf(seen) } : stored
  const merged = withFields(there, { ...seen, blocks: [...isUntouched, ...isRecovered] }, made)
  return { ...merged, blocks: sortBlocksByPart(merged.blocks) }
}
