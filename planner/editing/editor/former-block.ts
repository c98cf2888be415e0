import { type Block, normalizeBlocks } from '../../core/blocks/block.ts'
import { changedFields } from '../../core/trees/list-changes.ts'

/**
 * A snapshot of unsaved work also has the former values of the fields that were changed. So the recovery replaces only these
 * fields, and keeps what another device has saved in the others.
 */

/** The values in `seen` of all fields that `made` has changed; null for a missing one, as JSON has no `undefined`. */
export function formerFields(seen: Block, made: Block): object {
  return Object.fromEntries(changedFields(seen, made).map(field => [field, seen[field] ?? null]))
}

/** The block as it was before its changes; `fields` comes from `formerFields`. */
export function formerBlock(made: Block, fields: object): Block {
  return normalizeBlocks([{ id: made.id, data: { ...made, ...fields } }])[0]!
}
