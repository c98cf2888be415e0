import { pointDistance } from '../../model/points.ts'
import { renderBoard } from '../../model/render-board.ts'
import { type Gesture, type PointerPosition, slack } from '../canvas/gesture.ts'
import { warnPinned } from '../items/pins.ts'

/** Pulls at something that a locked arrow holds: the first clear pull says why it stays. */
export function pinnedGesture(from: PointerPosition): Gesture {
  let warned = false
  return {
    move({ screen }) {
      if (warned || pointDistance(screen, from.screen) <= slack()) return
      warned = true
      warnPinned()
    },
    release: renderBoard,
    cancel: renderBoard,
  }
}
