import { type Block, sortBlocksByPart } from '../../../core/blocks/block.ts'
import type { BlockType } from '../../../core/blocks/catalogues.ts'

/** Changes of a session's list of blocks; each keeps it in the order of the parts. */

export function withBlocks(blocks: readonly Block[], added: readonly Block[]): Block[] {
  return sortBlocksByPart([...blocks, ...added])
}

/** The copy is placed right after the block, and isn't linked to an exercise of the library yet. */
export function withCopy(blocks: readonly Block[], id: string, copyId: string): Block[] {
  return blocks.flatMap(block =>
    block.id === id ? [block, { ...block, id: copyId, xid: undefined }] : [block],
  )
}

/** Beside another block, or in a part that has none. */
export type DropTarget = { readonly id: string; readonly before: boolean } | { readonly part: BlockType }

export function withBlockMoved(blocks: readonly Block[], id: string, target: DropTarget): readonly Block[] {
  const block = blocks.find(block => block.id === id)
  if (!block) return blocks
  const others = blocks.filter(other => other !== block)
  if ('part' in target) return withBlocks(others, [{ ...block, type: target.part }])

  const index = others.findIndex(other => other.id === target.id)
  if (index < 0) return blocks
  return others.toSpliced(target.before ? index : index + 1, 0, { ...block, type: others[index]!.type })
}
