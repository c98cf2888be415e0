import type { Block } from '../../core/blocks/block.ts'
import type { SetBlock } from '../widgets/block-props.ts'
import type { UserLists } from './use-user-lists.ts'

export interface ListDialogProps {
  b: Block
  setB: SetBlock
  /** Changes all Blocks in the editor, after the coach has renamed a material or deleted a category. */
  mapAll: SetBlock
  L: UserLists
  onClose: () => void
}

export const MAX_NAME_LENGTH = 40
