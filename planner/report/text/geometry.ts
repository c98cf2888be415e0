import type { Point, Token } from './boards.ts'

/** Metres within which a material or a person is next to someone. */
export const nearDistance = 3.2

/** Metres within which two spots are one place: arrows begin and end beside those whom they mean. */
export const samePlaceDistance = 2

/** Metres within which somebody is at the very spot: figures that are drawn side by side are farther apart. */
export const atSpotDistance = 1.2

export function distance(a: Point, b: Point): number {
  const dx = a.x - b.x
  const dy = a.y - b.y
  return Math.sqrt(dx * dx + dy * dy)
}

/** The nearest of the items within `radius`; on a tie the earlier one. */
export function nearest<T extends Point>(items: readonly T[], to: Point, radius = Infinity): T | undefined {
  let best: T | undefined
  let least = Infinity
  for (const item of items) {
    const away = distance(item, to)
    if (away > radius || away >= least) continue
    best = item
    least = away
  }
  return best
}

export function middleOf(points: readonly Point[]): Point {
  const mean = (axis: 'x' | 'y') => points.reduce((sum, point) => sum + point[axis], 0) / points.length
  return { x: mean('x'), y: mean('y') }
}

/** The unit vector from one point to another; none at all where they coincide. */
export function direction(from: Point, to: Point): Point {
  const length = distance(from, to) || 1
  return { x: (to.x - from.x) / length, y: (to.y - from.y) / length }
}

/** Whether a spot lies on a way. `margin` is the part of the way at either end that doesn't count. */
export function isAlong(
  spot: Point,
  from: Point,
  to: Point,
  margin: number,
  width = atSpotDistance,
): boolean {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  const part = ((spot.x - from.x) * dx + (spot.y - from.y) * dy) / (dx * dx + dy * dy || 1)
  if (margin > 0 && (part < margin || part > 1 - margin)) return false
  const reached = Math.min(1, Math.max(0, part))
  return distance(spot, { x: from.x + reached * dx, y: from.y + reached * dy }) <= width
}

export function facing(degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: Math.cos(angle), y: Math.sin(angle) }
}

export function dot(a: Point, b: Point): number {
  return a.x * b.x + a.y * b.y
}

/** Metres to a side beyond which nobody is in front of somebody, however far away. */
const FAR_ASIDE = 5

export function facesPoint(token: Token, point: Point): boolean {
  const { x, y } = facing(token.rot)
  const way = { x: point.x - token.x, y: point.y - token.y }
  return Math.abs(dot(way, { x: -y, y: x })) < Math.min(dot(way, { x, y }), FAR_ASIDE)
}

export function hasBackTo(token: Token, point: Point): boolean {
  return dot(facing(token.rot), direction(token, point)) < 0
}
