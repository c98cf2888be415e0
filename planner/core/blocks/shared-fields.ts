import { stableJson } from '../base/stable-json.ts'
import { type Block, serializeBlock } from './block.ts'

/** The fields that a session's block shares with its exercise in the library. */

export function sharedText(block: Block): string {
  return stableJson(sharedFields(block))
}

/** Order, minutes (`dur`) and repetitions (`vars`) are each session's own. Names are compared apart, by `libraryNameOf`. */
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
 * Whether the change from `was` to `is` would overwrite what somebody else has changed in `there`, the library's exercise.
 * A changed field's value in `there` is somebody else's if it is in none of `was`, `is` and `agreed`. `agreed` is one more
 * version that the coach knows and may overwrite.
 */
export function replacesOther(there: Block, was: Block, is: Block, agreed: Block): boolean {
  const [other, ...own] = [there, was, is, agreed].map(sharedFields)
  return Object.keys({ ...other, ...own[0], ...own[1] }).some(field => {
    // The field's values in `was`, `is` and `agreed`.
    const [before, now, first] = own.map(fields => stableJson(fields[field]))
    return before !== now && ![before, now, first].includes(stableJson(other![field]))
  })
}
