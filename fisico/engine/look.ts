import type { FigureSelection } from './drag.ts'
import type { Pose } from './skeleton.ts'

/**
 * How the stage shows a sheet under the hand: with zones for the finger, and with what is selected, caught or
 * being edited. Thumbnails and exported pictures have none.
 */
export interface Look {
  sel: FigureSelection | null
  /** The item that the floor or a joint catches. */
  hot?: string | null
  /** The text that is edited in place, and therefore left out. */
  editing?: string | null
  /** The other pose, shown in grey, which labels keep clear of. */
  grey?: Pose | null
}
