import { pointDistance, round2 } from './points.ts'
import { pointLineDistance, simplifyPolyline, smoothPoints } from './polyline.ts'
import type { Point } from './types.ts'

/**
 * The points that a finger or pen has passed in a drag. Distances count in screen pixels, whatever the zoom: `ppu` is
 * the number of pixels in a metre.
 */

/** Adds a point to the trail, unless it lies closer than 2 pixels to the last one. */
export function addTrailPoint(trail: Point[], { x, y }: Point, ppu: number): void {
  const last = trail.at(-1)
  if (!last || pointDistance(last, { x, y }) * ppu >= 2) trail.push({ x, y })
}

/** How far the trail strays from the straight way: in metres, and as a share of that way. */
function trailDeviation(points: readonly Point[]): { ratio: number; abs: number } {
  const [first, last] = [points[0], points.at(-1)]
  if (points.length < 3 || !first || !last) return { ratio: 0, abs: 0 }
  const abs = points.reduce((most, p) => Math.max(most, pointLineDistance(p, first, last)), 0)
  const chord = pointDistance(first, last)
  return { ratio: chord < 1e-9 ? Number.POSITIVE_INFINITY : abs / chord, abs }
}

/** Whether the drag was meant as a curve. A line that is already curved stays so more easily, or it would flicker. */
export function isCurvedTrail(points: readonly Point[], ppu: number, wasCurve = false): boolean {
  const { ratio, abs } = trailDeviation(points)
  return abs * ppu >= 30 && ratio > (wasCurve ? 0.18 : 0.28)
}

const MOST_BENDS = 3

/** The few inner points that give a line the shape of a curved drag. */
export function reduceToBendPoints(trail: readonly Point[], ppu: number): Point[] {
  const [first, last] = [trail[0], trail.at(-1)]
  if (trail.length < 3 || !first || !last) return []
  const smooth = smoothPoints(trail, 3)
  const bendsWithin = (tolerance: number) => simplifyPolyline(smooth, tolerance).slice(1, -1)
  let tolerance = Math.max(0.05 * pointDistance(first, last), 8 / ppu)
  let bends = bendsWithin(tolerance)
  for (let tries = 0; bends.length > MOST_BENDS && tries < 12; tries++) {
    tolerance *= 1.35
    const fewer = bendsWithin(tolerance)
    // An even zigzag loses all its bends at once: then the last ones that it had are kept.
    if (!fewer.length) break
    bends = fewer
  }
  while (bends.length > MOST_BENDS) {
    const strays = bends.map(p => pointLineDistance(p, first, last))
    bends.splice(strays.indexOf(Math.min(...strays)), 1)
  }

  const apart = 14 / ppu
  let previous = first
  return bends
    .filter(p => {
      if (pointDistance(p, previous) < apart || pointDistance(p, last) < apart) return false
      previous = p
      return true
    })
    .map(({ x, y }) => ({ x: round2(x), y: round2(y) }))
}
