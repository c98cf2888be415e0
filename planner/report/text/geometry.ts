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

export function isSamePlace(a: Point, b: Point): boolean {
  return distance(a, b) <= samePlaceDistance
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

/** The unit vector from one point to another; (0, 0) if they coincide. */
export function direction(from: Point, to: Point): Point {
  const length = distance(from, to) || 1
  return { x: (to.x - from.x) / length, y: (to.y - from.y) / length }
}

export function facing(degrees: number): Point {
  const angle = (degrees * Math.PI) / 180
  return { x: Math.cos(angle), y: Math.sin(angle) }
}

export function dot(a: Point, b: Point): number {
  return a.x * b.x + a.y * b.y
}

/** Whether a person looks at the point, or past it by up to 45 degrees. */
export function facesPoint(token: Token, point: Point): boolean {
  return dot(facing(token.rot), direction(token, point)) > 0.7
}
