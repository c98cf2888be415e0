import type { Block } from '../../core/blocks/block.ts'

/** Takes an update and no finished Block: what comes late, such as a compressed picture, must not undo later edits. */
export type SetBlock = (update: (block: Block) => Block) => void

/** What every part of an open Block is given. */
export interface BlockProps {
  b: Block
  /** Read-only. */
  ro: boolean
  set: SetBlock
  /** Makes a step of the undo history of what was typed last, without waiting for a pause. */
  endStep: () => void
  /** The name under which the device keeps what is drawn for it. */
  keptAs: string
  /** Shows a sentence in the editor's status line. */
  onNote: (message: string) => void
}
