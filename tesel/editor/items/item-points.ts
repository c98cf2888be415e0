import { round2 } from '../../model/points.ts'
import type { BoardItem, Point } from '../../model/types.ts'

/**
 * Moves an item's points: `move` gives the new position of each point of `from`. During a drag, `from` is a copy made at
 * its start, since rounding at each step would add up. Leaves cones and measures of zones alone: they follow other items.
 */
export function movePoints<T extends BoardItem>(item: T, from: T, move: (point: Point) => Point): void {
  const moved = (x: number, y: number) => {
    const point = move({ x, y })
    return { x: round2(point.x), y: round2(point.y) }
  }
  if (item.t === 'line' && from.t === 'line') {
    const [start, end] = [moved(from.x1, from.y1), moved(from.x2, from.y2)]
    Object.assign(item, { x1: start.x, y1: start.y, x2: end.x, y2: end.y })
    if (from.cx !== undefined && from.cy !== undefined) {
      const control = moved(from.cx, from.cy)
      Object.assign(item, { cx: control.x, cy: control.y })
    }
    if (from.pts) item.pts = from.pts.map(({ x, y }) => moved(x, y))
  } else if ('x' in from && from.x !== undefined && from.y !== undefined) {
    Object.assign(item, moved(from.x, from.y))
  }
}

/** Moves an item's points to those of `from`, shifted by `by`. */
export function shiftPoints<T extends BoardItem>(item: T, from: T, by: Point): void {
  movePoints(item, from, ({ x, y }) => ({ x: x + by.x, y: y + by.y }))
}
