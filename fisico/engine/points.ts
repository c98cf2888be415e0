import { clamp } from '../../common/clamp.ts'

/** Points of the stage: x grows to the right, y downwards. Angles are in radians, 0 to the right, π/2 down. */
export type Point = [x: number, y: number]

export const DEGREE = Math.PI / 180

export function polar([x, y]: Point, length: number, angle: number): Point {
  return [x + length * Math.cos(angle), y + length * Math.sin(angle)]
}

export function angleFrom(from: Point, to: Point): number {
  return Math.atan2(to[1] - from[1], to[0] - from[0])
}

export function distance(a: Point, b: Point): number {
  return Math.hypot(b[0] - a[0], b[1] - a[1])
}

export function middle(a: Point, b: Point): Point {
  return [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2]
}

/** The point that lies a share of the way from `a` to `b`. */
export function towards(a: Point, b: Point, share: number): Point {
  return [a[0] + (b[0] - a[0]) * share, a[1] + (b[1] - a[1]) * share]
}

export function plus(a: Point, b: Point): Point {
  return [a[0] + b[0], a[1] + b[1]]
}

export function minus(a: Point, b: Point): Point {
  return [a[0] - b[0], a[1] - b[1]]
}

/** The same direction as an angle in (−π, π], which is the short way round. */
export function wrap(angle: number): number {
  return angle - 2 * Math.PI * Math.ceil((angle - Math.PI) / (2 * Math.PI))
}

export function dot(a: Point, b: Point): number {
  return a[0] * b[0] + a[1] * b[1]
}

/**
 * The cross product: positive if `b` points clockwise from `a` on the screen. If `a` has the length 1, the result is how far
 * `b` lies from the line along `a`.
 */
export function cross(a: Point, b: Point): number {
  return a[0] * b[1] - a[1] * b[0]
}

/** The two places where an elbow or knee can be, between the ends of its limb. */
export function bends(
  root: Point,
  upper: number,
  lower: number,
  end: Point,
  span = distance(root, end),
): [Point, Point] {
  const line = angleFrom(root, end)
  const bend = Math.acos(clamp((upper ** 2 - lower ** 2 + span ** 2) / (2 * upper * span), -1, 1))
  return [polar(root, upper, line + bend), polar(root, upper, line - bend)]
}
