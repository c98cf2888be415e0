import { pointDistance } from './points.ts'
import type { Point } from './types.ts'

/** Directions on the board. "Right" is the right-hand side of somebody who walks along a direction. */

/** The unit vector from a to b; (0, 0) if they coincide. */
export function direction(a: Point, b: Point): Point {
  const length = pointDistance(a, b) || 1
  return { x: (b.x - a.x) / length, y: (b.y - a.y) / length }
}

/** The angle in degrees at which one point sees another. */
export function bearing(from: Point, to: Point): number {
  return (Math.atan2(to.y - from.y, to.x - from.x) * 180) / Math.PI
}

/** The unit vector at an angle in degrees, clockwise from "to the right". */
export function directionAt(degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: Math.cos(angle), y: Math.sin(angle) }
}

/** The point moved forward along a direction and to its right. */
export function shifted(p: Point, along: Point, forward: number, right = 0): Point {
  return { x: p.x + along.x * forward - along.y * right, y: p.y + along.y * forward + along.x * right }
}

/** Converts a point from an item's own coordinates, which move and turn with it, to the board's. */
export function fromFrame(item: Point & { rot?: number }, x: number, y: number): Point {
  return shifted(item, directionAt(item.rot ?? 0), x, y)
}

/** Converts a point of the board to an item's own coordinates. */
export function toFrame(item: Point & { rot?: number }, p: Point): Point {
  return shifted({ x: 0, y: 0 }, directionAt(-(item.rot || 0)), p.x - item.x, p.y - item.y)
}
