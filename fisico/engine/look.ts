import type { FigureSelection } from './drag.ts'
import type { Pose } from './skeleton.ts'

/**
 * What the stage adds to a sheet's picture while it is edited: zones to touch, and marks on what is selected or snaps in.
 * Thumbnails and exported pictures are painted without a `Look`.
 */
export interface Look {
  sel: FigureSelection | null
  /** The dragged item that touches the floor, or would hang on the mannequin if it were dropped now. */
  hot?: string | null
  /** The text that is edited in place, and therefore left out. */
  editing?: string | null
  /** The other pose, shown in grey, which labels keep clear of. */
  grey?: Pose | null
}
