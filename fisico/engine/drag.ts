import type { Point } from './points.ts'
import type { FigureItem, ParamKey } from './sheet.ts'
import type { Hand, Joint } from './skeleton.ts'

/** What is selected: the mannequin, an item, an arrow, a text or an angle. */
export type FigureSelection = { t: 'fig'; id?: undefined } | { t: 'i' | 'a' | 't' | 'g'; id: string }

/**
 * The press in progress, as far as the picture and the menus show it. What a gesture needs for itself
 * stays in its own module.
 */
export interface FigureDrag extends MoveMarks {
  /**
   * What is dragged: the handle of a scene, which is large equipment such as a bench (`h`), an arrow's end (`e`), a joint
   * (`j`), an item held by a joint (`ij`) or by both hands (`ij2`), a free item (`i`), a text (`t`), an arrow (`a`), the
   * mannequin, the view (`pan`) or the pen.
   */
  k: 'h' | 'e' | 'j' | 'ij' | 'ij2' | 'i' | 't' | 'a' | 'body' | 'pan' | 'pen'
  moved: boolean
  /** The item, arrow or text under the finger. */
  id?: string
  j?: Joint
  /** The parameter of a scene handle. */
  hk?: ParamKey
  /** The dragged item touches the floor, or would hang on the mannequin if it were dropped now. */
  hot?: boolean
  /** Where the dragged hand would take hold. */
  grip?: GripCandidate | null
  /** The ids of the angles that had a round value, such as 90°, at the last repaint. */
  lit?: string[]
  /** The pen's stroke. */
  pts?: Point[]
}

/** What is remembered of a joint's move, for the picture to show and for the next move. */
export interface MoveMarks {
  /** The joint that was caught by the floor, a surface, a grid dot or equipment. */
  snapAt?: Joint | null
  /** The elbow or knee that the dragged hand or foot took along. */
  ik?: Joint | null
  /** The angle whose round value, such as 90°, holds the joint. */
  angHold?: { id: string; degrees: number } | null
}

export interface GripCandidate {
  it: FigureItem
  hand: Hand
  /** The point of the sheet where the hand takes hold. */
  pt: Point
  /** The item's origin on the sheet. */
  C: Point
}
