import { pointDistance } from '../../model/points.ts'
import { renderBoard } from '../../model/render-board.ts'
import { type Gesture, type PointerPosition, tapSlack } from '../canvas/gesture.ts'
import { warnPinned } from '../items/pins.ts'

/** A press on an item that is tied to a locked arrow: a drag doesn't move it, but tells the coach why. */
export function pinnedGesture(from: PointerPosition): Gesture {
  let warned = false
  return {
    move({ screen }) {
      if (warned || pointDistance(screen, from.screen) <= tapSlack()) return
      warned = true
      warnPinned()
    },
    release: renderBoard,
    cancel: renderBoard,
  }
}
