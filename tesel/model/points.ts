import type { Point } from './types.ts'

/** Two decimals, a centimetre: every stored or painted coordinate passes through here. */
export function round2(value: number): number {
  return Math.round(value * 100) / 100
}

export function lerpPoint(a: Point, b: Point, t: number): Point {
  return { x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t }
}

export function pointDistance(a: Point, b: Point): number {
  // Runs for every point of every path of a moving board; `Math.hypot` takes ten times as long.
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  return Math.sqrt(dx * dx + dy * dy)
}

/** The point at `t` of the quadratic curve from `p0` to `p2`. */
export function quadPoint(p0: Point, p1: Point, p2: Point, t: number): Point {
  return lerpPoint(lerpPoint(p0, p1, t), lerpPoint(p1, p2, t), t)
}
