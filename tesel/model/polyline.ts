import { clamp } from '../../common/clamp.ts'
import { lerpPoint, pointDistance, quadPoint, round2 } from './points.ts'
import type { Point } from './types.ts'

/** Paths as lists of points: measuring, walking, cutting and simplifying them. */

export function polylineLength(points: readonly Point[]): number {
  let length = 0
  for (let i = 1; i < points.length; i++) length += pointDistance(points[i - 1]!, points[i]!)
  return length
}

/** The point at a distance from the start; beyond the end, the end. */
export function pointAtLength(points: readonly Point[], length: number): Point {
  return cutAt(points, length).point
}

/** The path up to a distance from its start, and the rest; both contain the point of the cut. */
export function splitPolylineAt(points: readonly Point[], length: number): [Point[], Point[]] {
  const { segment, point } = cutAt(points, length)
  if (segment === points.length) return [[...points], [point]]
  return [
    [...points.slice(0, segment), point],
    [point, ...points.slice(segment)],
  ]
}

/** Cuts `length` off the end of the path. If the path isn't longer than that, only its first point is left. */
export function trimPolylineEnd(points: readonly Point[], length: number): Point[] {
  if (length <= 0) return [...points]
  const rest = polylineLength(points) - length
  return rest > 0 ? splitPolylineAt(points, rest)[0] : points.slice(0, 1)
}

/** Where along the path (0 to 1) it comes nearest to a point. */
export function nearestFraction(points: readonly Point[], p: Point): number {
  let [best, at, walked] = [Number.POSITIVE_INFINITY, 0, 0]
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!]
    const segment = pointDistance(a, b)
    const t = projection(p, a, b)
    const distance = pointDistance(p, lerpPoint(a, b, t))
    if (distance < best) [best, at] = [distance, walked + t * segment]
    walked += segment
  }
  return at / (walked || 1)
}

export function nearestOnSegment(p: Point, a: Point, b: Point): Point {
  return lerpPoint(a, b, projection(p, a, b))
}

export function pointSegmentDistance(p: Point, a: Point, b: Point): number {
  return pointDistance(p, nearestOnSegment(p, a, b))
}

/** Distance to the endless line through a and b. */
export function pointLineDistance(p: Point, a: Point, b: Point): number {
  const length = pointDistance(a, b)
  if (length < 1e-9) return pointDistance(p, a)
  return Math.abs((b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)) / length
}

export function quadSamples(p0: Point, p1: Point, p2: Point, steps: number): Point[] {
  return Array.from({ length: steps + 1 }, (_, i) => quadPoint(p0, p1, p2, i / steps))
}

/** A smooth curve through all points. */
export function catmullRomSamples(points: readonly Point[]): Point[] {
  const steps = 14
  const curve = points.slice(0, 1)
  for (let i = 1; i < points.length; i++) {
    const [b, c] = [points[i - 1]!, points[i]!]
    const [a, d] = [points[i - 2] ?? b, points[i + 1] ?? c]
    for (let step = 1; step <= steps; step++) {
      const t = step / steps
      curve.push({ x: catmullRom(a.x, b.x, c.x, d.x, t), y: catmullRom(a.y, b.y, c.y, d.y, t) })
    }
  }
  return curve
}

/** Each inner point becomes the average of itself and its neighbours, `passes` times. */
export function smoothPoints(points: readonly Point[], passes: number): Point[] {
  let smooth = points.map(copy)
  for (let pass = 0; pass < passes; pass++)
    smooth = smooth.map((p, i) => {
      const [before, after] = [smooth[i - 1], smooth[i + 1]]
      if (!before || !after) return p
      return { x: (before.x + p.x + after.x) / 3, y: (before.y + p.y + after.y) / 3 }
    })
  return smooth
}

/** Ramer–Douglas–Peucker: drops the points that lie within `tolerance` of the path without them. */
export function simplifyPolyline(points: readonly Point[], tolerance: number): Point[] {
  if (points.length < 3) return points.map(copy)
  const kept = new Set([0, points.length - 1])
  const ranges: [number, number][] = [[0, points.length - 1]]
  for (let range = ranges.pop(); range; range = ranges.pop()) {
    const [first, last] = range
    let [far, distance] = [0, tolerance]
    for (let i = first + 1; i < last; i++) {
      const d = pointLineDistance(points[i]!, points[first]!, points[last]!)
      if (d > distance) [far, distance] = [i, d]
    }
    if (!far) continue
    kept.add(far)
    ranges.push([first, far], [far, last])
  }
  return points.filter((_, i) => kept.has(i)).map(copy)
}

/** The stretches of a path that lie outside a circle. */
export function splitByEraser(points: readonly Point[], centre: Point, radius: number): Point[][] {
  const first = points[0]
  if (!first) return []
  const startsOutside = pointDistance(first, centre) > radius
  if (points.length === 1) return startsOutside ? [[first]] : []

  const runs: Point[][] = []
  let run = startsOutside ? [first] : []
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!]
    const inside = insideCircle(a, b, centre, radius)
    if (!inside) {
      run.push(...(run.length ? [b] : [a, b]))
      continue
    }
    const [enters, leaves] = inside
    if (enters > 0) run.push(...(run.length ? [] : [a]), lerpPoint(a, b, enters))
    runs.push(run)
    run = leaves < 1 ? [lerpPoint(a, b, leaves), b] : []
  }
  return [...runs, run].filter(({ length }) => length > 1)
}

/** Closed outline of a circle given by its centre and a point on its rim. */
export function circlePoints(centre: Point, rim: Point, n: number): Point[] {
  const radius = pointDistance(centre, rim)
  const start = Math.atan2(rim.y - centre.y, rim.x - centre.x)
  return Array.from({ length: n + 1 }, (_, i) => {
    const angle = start + (2 * Math.PI * (i % n)) / n
    return { x: centre.x + radius * Math.cos(angle), y: centre.y + radius * Math.sin(angle) }
  })
}

/** Closed outline of the rectangle between two opposite corners. */
export function rectCorners(a: Point, b: Point): Point[] {
  return [copy(a), { x: b.x, y: a.y }, copy(b), { x: a.x, y: b.y }, copy(a)]
}

/** Points as stored: x0, y0, x1, y1, … in metres, rounded to centimetres. */
export function encodePoints(points: readonly Point[]): number[] {
  return points.flatMap(({ x, y }) => [round2(x), round2(y)])
}

export function decodePoints(list: readonly number[] = []): Point[] {
  return Array.from({ length: Math.floor(list.length / 2) }, (_, i) => ({
    x: list[2 * i]!,
    y: list[2 * i + 1]!,
  }))
}

/** The point at a distance from the start, and as `segment` the index of the next one. Beyond the end: the last point. */
function cutAt(points: readonly Point[], length: number): { segment: number; point: Point } {
  let left = length
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!]
    const distance = pointDistance(a, b)
    if (left <= distance) return { segment: i, point: lerpPoint(a, b, distance ? left / distance : 0) }
    left -= distance
  }
  return { segment: points.length, point: points.at(-1)! }
}

function copy({ x, y }: Point): Point {
  return { x, y }
}

/** Where on the segment a–b (0 to 1) lies the point nearest to p. */
function projection(p: Point, a: Point, b: Point): number {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  const square = dx * dx + dy * dy
  if (!square) return 0
  return clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / square, 0, 1)
}

function catmullRom(a: number, b: number, c: number, d: number, t: number): number {
  return 0.5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t ** 3)
}

/** From where to where (0 to 1) the segment a–b lies inside a circle; undefined if it doesn't. */
function insideCircle(a: Point, b: Point, centre: Point, radius: number): [number, number] | undefined {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  const [fx, fy] = [a.x - centre.x, a.y - centre.y]
  const square = dx * dx + dy * dy
  const beyond = fx * fx + fy * fy - radius * radius
  if (square < 1e-12) return beyond <= 0 ? [0, 1] : undefined
  // The line through a and b meets the circle where square * t² + 2 * half * t + beyond is 0.
  const half = fx * dx + fy * dy
  const root = half * half - square * beyond
  if (root <= 0) return
  const enters = Math.max(0, (-half - Math.sqrt(root)) / square)
  const leaves = Math.min(1, (-half + Math.sqrt(root)) / square)
  return enters < leaves ? [enters, leaves] : undefined
}
