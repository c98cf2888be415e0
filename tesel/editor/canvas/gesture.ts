import { FINGERTIP } from '../../../common/fingertip.ts'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'

/**
 * What the pointer does from a press to its release. Each kind is a module of its own, which keeps to itself what
 * it needs to know; the session holds the one under way.
 */
export interface Gesture {
  move: (at: PointerPosition) => void
  release: (at: PointerPosition) => void
  /** Something else comes first: what was only begun goes, what is on the board stays where it is. */
  cancel: () => void
  /** The press was the first finger of two: what it put on the board leaves nothing behind. */
  takeBack?: () => void
  /** Points near which there is something to tie to. */
  anchorsNear?: () => readonly Point[]
  /** Marks what it can be put on, in place of the anchors. */
  showTargets?: () => void
  /** Makes something new: until then, a finger needs to see all that it can be tied to. */
  creates?: true
  /** The line's end being dragged, and the line if it is on the board. */
  lineEnd?: () => { at: Point; line?: string }
}

export interface PointerPosition {
  /** In metres. */
  field: Point
  /** In the page's pixels. */
  screen: Point
}

/** How far a press may stray and still be a tap, in screen pixels. */
export function slack(): number {
  return boardContext.touchUI ? FINGERTIP : 4
}

/** The pointer's last place on the field; none when a mouse has left it. */
export const lastPointer = { at: null as Point | null }

export function currentGesture(): Gesture | null {
  return session.drag as Gesture | null
}

/** During a gesture, what floats over the field gives way. */
export function begin(gesture: Gesture): void {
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
