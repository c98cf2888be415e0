import { FINGERTIP_PX } from '../../../common/fingertip.ts'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'

/**
 * What the pointer does from a press to its release. Each kind of gesture is a module of its own. The gesture under way is
 * in `session.drag`.
 */
export interface Gesture {
  move: (at: PointerPosition) => void
  release: (at: PointerPosition) => void
  /** Ends it without a release: drops what was being drawn; items that were moved stay where they are. */
  cancel: () => void
  /** Its press has placed an item. If a second finger comes down, the item is removed. */
  places?: boolean
  /** Points around which anchors are shown. */
  anchorsNear?: () => readonly Point[]
  /** Marks what a dragged corner of a shot cone can be put on. For other gestures, anchors are shown instead. */
  showTargets?: () => void
  /** It draws something new: meanwhile, touch screens show all anchors. */
  creates?: true
  /** Where the drawn or dragged end of a line is, and the line's id if the line is already on the board. */
  lineEnd?: () => { at: Point; line?: string }
}

export interface PointerPosition {
  /** In metres. */
  field: Point
  /** In the page's pixels. */
  screen: Point
}

/** How far a press may stray and still be a tap, in screen pixels. */
export function tapSlack(): number {
  return boardContext.touchUI ? FINGERTIP_PX : 4
}

/** The pointer's last position on the field, in metres; null when a mouse has left the field. */
export const lastPointer = { at: null as Point | null }

export function currentGesture(): Gesture | null {
  return session.drag as Gesture | null
}

/** Starts a gesture, during which the panels over the field fade. */
export function beginGesture(gesture: Gesture): void {
  session.drag = gesture
  document.getElementById('stage')?.setAttribute('data-busy', '')
}

/** Forgets the running gesture, and returns it. */
export function letGo(): Gesture | null {
  const gesture = currentGesture()
  session.drag = null
  if (gesture) document.getElementById('stage')?.removeAttribute('data-busy')
  return gesture
}

/** Ends the gesture without a release. */
export function cancelGesture(): void {
  letGo()?.cancel()
}
