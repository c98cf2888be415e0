import { type Block, normalizeBlocks } from '../../core/blocks/block.ts'
import { changedFields } from '../../core/trees/list-changes.ts'

/**
 * Of the fields that were changed, a recovery snapshot also keeps the former values. So the recovered work replaces only
 * these fields, and the others stay as another device may have changed them since.
 */

/** The fields in which `seen` differs from what was `made` of it; null for a missing one, as JSON has no `undefined`. */
export function formerFields(seen: Block, made: Block): object {
  return Object.fromEntries(changedFields(seen, made).map(field => [field, seen[field] ?? null]))
}

export function formerBlock(made: Block, fields: object): Block {
  return normalizeBlocks([{ id: made.id, data: { ...made, ...fields } }])[0]!
}
