import type { Block } from '../../core/blocks/block.ts'

/** Takes an update, not a finished Block: what comes late, such as a compressed picture, must not undo later edits. */
export type SetBlock = (update: (block: Block) => Block) => void

/** What every part of an open Block is given. */
export interface BlockProps {
  b: Block
  /** Read-only. */
  ro: boolean
  set: SetBlock
  /** Ends the undo step of what was typed last, without waiting for a pause. */
  endStep: () => void
  /** The name under which the device keeps a drawing for this Block until it is saved. */
  keptAs: string
  /** Shows a sentence in the editor's status line. */
  onNote: (message: string) => void
}
