import { minus, type Point } from '../points.ts'
import type { FigureArrow, FigureText } from '../sheet.ts'
import { FLOOR } from '../skeleton.ts'
import { type Gesture, toGrid } from './gesture.ts'

/** Arrows must end above the floor line, where their ends can still be grabbed. */
const LOWEST = FLOOR - 6

export function dragText(text: FigureText, at: Point): Gesture {
  const off = minus(at, [text.x, text.y])
  return {
    drag: { k: 't', id: text.id, moved: false },
    move(finger) {
      ;[text.x, text.y] = minus(finger, off).map(Math.round) as Point
    },
  }
}

export function dragArrow(arrow: FigureArrow, at: Point): Gesture {
  const last: Point = [...at]
  return {
    drag: { k: 'a', id: arrow.id, moved: false },
    move(finger) {
      const dx = toGrid(finger[0] - last[0])
      const dy = Math.min(toGrid(finger[1] - last[1]), LOWEST - Math.max(arrow.y1, arrow.y2))
      arrow.x1 += dx
      arrow.x2 += dx
      arrow.y1 += dy
      arrow.y2 += dy
      if (arrow.xc !== undefined) arrow.xc += dx
      if (arrow.yc !== undefined) arrow.yc += dy
      last[0] += dx
      last[1] += dy
    },
  }
}

/** Moves an end of an arrow, or bends it so that it passes under the finger. */
export function dragArrowEnd(arrow: FigureArrow, end: string): Gesture {
  return {
    drag: { k: 'e', id: arrow.id, moved: false },
    move([x, y]) {
      if (end === 'c') {
        arrow.xc = Math.round(2 * x - (arrow.x1 + arrow.x2) / 2)
        arrow.yc = Math.round(2 * y - (arrow.y1 + arrow.y2) / 2)
        return
      }
      const [toX, toY] = [toGrid(x), Math.min(toGrid(y), LOWEST)]
      if (end === '1') [arrow.x1, arrow.y1] = [toX, toY]
      else [arrow.x2, arrow.y2] = [toX, toY]
    },
  }
}
