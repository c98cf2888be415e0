import { stableJson } from '../base/stable-json.ts'
import { type Block, serializeBlock } from './block.ts'

/** What a session's block and its exercise in the library tell each other. */

export function sharedText(block: Block): string {
  return stableJson(sharedFields(block))
}

/** Minutes and repetitions are each session's own. */
function sharedFields(block: Block): Record<string, unknown> {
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

/** Whether a field that was changed here says something in the library that it has never said here. */
export function replacesOther(there: Block, was: Block, is: Block, agreed: Block): boolean {
  const [other, ...own] = [there, was, is, agreed].map(sharedFields)
  return Object.keys({ ...other, ...own[0], ...own[1] }).some(field => {
    const [before, now, first] = own.map(fields => stableJson(fields[field]))
    return before !== now && ![before, now, first].includes(stableJson(other![field]))
  })
}
