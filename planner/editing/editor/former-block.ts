import { type Block, normalizeBlocks } from '../../core/blocks/block.ts'
import { changedFields } from '../../core/trees/list-changes.ts'

/**
 * A snapshot of unsaved work also keeps the former values of the changed fields. So it is known which fields were changed:
 * recovering the work replaces only these, and keeps what another device has saved in the others.
 */

/** The values in `seen` of all fields that `made` has changed; null for a missing one, as JSON has no `undefined`. */
export function formerFields(seen: Block, made: Block): object {
  return Object.fromEntries(changedFields(seen, made).map(field => [field, seen[field] ?? null]))
}

export function formerBlock(made: Block, fields: object): Block {
  return normalizeBlocks([{ id: made.id, data: { ...made, ...fields } }])[0]!
}
