import { type Block, type BlockPhase, newBlock } from '../../core/blocks/block.ts'
import type { SetBlock } from './block-props.ts'
import { newPhase } from './phases.ts'

/** Blocks for tests. */

export function aBlock(fields: Partial<Block> = {}): Block {
  return { ...newBlock('principal'), id: 'b', ...fields }
}

export function aPhase(id: string, fields: Partial<BlockPhase> = {}): BlockPhase {
  return { ...newPhase(id), ...fields }
}

/** Holds a Block as an editor does. */
export function editing(block: Block): { block: Block; set: SetBlock } {
  const editor = {
    block,
    set(update: (block: Block) => Block) {
      editor.block = update(editor.block)
    },
  }
  return editor
}
