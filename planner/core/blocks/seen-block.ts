import { stillSeen } from '../trees/list-changes.ts'
import type { Block } from './block.ts'

/**
 * An exercise as it was seen, to merge what was made of it with what is stored by now: a phase that was changed here
 * outlives its deletion there.
 */
export function seenBlock(seen: Block, stored: Block | undefined, made: Block | undefined): Block {
  if (!seen.ph || !stored || !made) return seen
  const ph = stillSeen(seen.ph, stored.ph ?? [], made.ph ?? [])
  return ph.length === seen.ph.length ? seen : { ...seen, ph }
}
