import { stableJson } from '../base/stable-json.ts'
import { type Block, serializeBlock } from './block.ts'

/** The fields that a session's block shares with its exercise in the library. */

export function sharedText(block: Block): string {
  return stableJson(sharedFields(block))
}

/** Minutes and repetitions are each session's own. */
function sharedFields(block: Block): Record<string, unknown> {
  const { ord, name, xid, dur, vars, ...shared } = serializeBlock(block, 0)
  return shared
}

/** Whether a block has changed in anything that it shares with the library and other sessions. */
export function isChanged(block: Block, seen: Block | undefined): boolean {
  return !seen || libraryNameOf(seen) !== libraryNameOf(block) || sharedText(seen) !== sharedText(block)
}

export function libraryNameOf(block: Block): string {
  return block.name.trim() || 'Ejercicio'
}

/**
 * Whether saving the change from `was` to `is` would overwrite what somebody else has changed in `there`, the library's
 * exercise. That is so if a changed field has a value in `there` that none of `was`, `is` and `agreed` has; `agreed` is
 * another version that may be overwritten.
 */
export function replacesOther(there: Block, was: Block, is: Block, agreed: Block): boolean {
  const [other, ...own] = [there, was, is, agreed].map(sharedFields)
  return Object.keys({ ...other, ...own[0], ...own[1] }).some(field => {
    const [before, now, first] = own.map(fields => stableJson(fields[field]))
    return before !== now && ![before, now, first].includes(stableJson(other![field]))
  })
}
