import { distance, type Point } from '../points.ts'
import { hooks } from '../state.ts'
import type { Gesture } from './gesture.ts'

/** Draws a stroke, which becomes an arrow. */
export function drawStroke(at: Point): Gesture {
  const pts: Point[] = [at]
  return {
    drag: { k: 'pen', moved: false, pts },
    silent: true,
    move(finger) {
      if (distance(finger, pts.at(-1)!) > 1.5) pts.push(finger)
    },
    release: () => hooks.finishPen(pts),
  }
}
