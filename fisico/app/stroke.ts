import { distance, type Point } from '../engine/points.ts'
import type { FigureArrow } from '../engine/sheet.ts'

/** The arrow that a finger's stroke means: straight, or bent through the stroke's middle; null when it is too short. */
export function arrowFromStroke(stroke: readonly Point[]): Omit<FigureArrow, 'id'> | null {
  const [start, end] = [stroke[0]!, stroke.at(-1)!]
  const length = lengthOf(stroke)
  const span = distance(start, end)
  if (length < 18 || span < 12) return null
  const [x1, y1, x2, y2] = [...start, ...end].map(Math.round) as [number, number, number, number]
  const bend = Math.max(...stroke.map(point => distanceFromLine(point, start, end)))
  if (bend <= Math.max(9, 0.12 * span)) return { x1, y1, x2, y2 }
  // The control point of a curve that passes through the middle of the stroke.
  const half = halfway(stroke, length)
  const [xc, yc] = half.map((value, i) => Math.round(2 * value - (start[i]! + end[i]!) / 2)) as [
    number,
    number,
  ]
  return { x1, y1, x2, y2, xc, yc }
}

function lengthOf(stroke: readonly Point[]): number {
  return stroke.slice(1).reduce((sum, point, i) => sum + distance(stroke[i]!, point), 0)
}

function distanceFromLine([x, y]: Point, [x1, y1]: Point, [x2, y2]: Point): number {
  return Math.abs((x2 - x1) * (y - y1) - (y2 - y1) * (x - x1)) / Math.hypot(x2 - x1, y2 - y1)
}

/** The first point of the stroke by which half of its length has been drawn. */
function halfway(stroke: readonly Point[], length: number): Point {
  let walked = 0
  for (let i = 1; i < stroke.length; i++) {
    walked += distance(stroke[i - 1]!, stroke[i]!)
    if (walked >= length / 2) return stroke[i]!
  }
  return stroke[stroke.length >> 1]!
}
