import { type Block, normalizeBlocks } from '../../core/blocks/block.ts'
import { changedFields } from '../../core/trees/list-changes.ts'

/**
 * What a recovery snapshot keeps of the block that the work was made from, so that only what was changed is laid over what
 * another device has made of it since.
 */

/** The fields in which `seen` differs from what was `made` of it; null for a missing one, as JSON has no `undefined`. */
export function formerFields(seen: Block, made: Block): object {
  return Object.fromEntries(changedFields(seen, made).map(field => [field, seen[field] ?? null]))
}

export function formerBlock(made: Block, fields: object): Block {
  return normalizeBlocks([{ id: made.id, data: { ...made, ...fields } }])[0]!
}
