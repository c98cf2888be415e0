import { rimRadius } from './anchors.ts'
import { type DashStyle, isCurvedKind, type LineHead, lineKindInfo } from './catalog.ts'
import { boardContext, findItem } from './context.ts'
import { resolveColor } from './item-colours.ts'
import { buildDimensionShapes, formatMetres, lineLength } from './measures.ts'
import { circlePathD, polylinePathD } from './path-data.ts'
import { lerpPoint, pointDistance, round2 } from './points.ts'
import {
  catmullRomSamples,
  pointAtLength,
  polylineLength,
  quadSamples,
  simplifyPolyline,
  splitByEraser,
  splitPolylineAt,
  trimPolylineEnd,
} from './polyline.ts'
import { lookUp } from './records.ts'
import type { Shape } from './shapes.ts'
import type { EndAction, LineItem, Point, Theme } from './types.ts'
import { bearing, direction, fromFrame, shifted, toFrame } from './vector.ts'

/**
 * Arrows: the path that each follows and the shapes that show it. Colour says who plays the ball, the dash
 * how it travels, the head how it ends.
 */

/** The heads of a goalkeeper's movement, by what the goalkeeper does at its end (`fin`). */
const END_ACTION_HEADS: Readonly<Record<EndAction, LineHead>> = {
  dive: 'arrowbar',
  catch: 'dot',
  punch: 'fists',
  exit: 'cross',
  deflect: 'none',
}

export const END_ACTION_NAMES: Readonly<Record<EndAction, string>> = {
  dive: 'caída',
  catch: 'blocaje',
  punch: 'despeje de puños',
  exit: 'salida',
  deflect: 'desvío',
}

/** How a goalkeeper's movement ends; other lines have no such end. */
export function endAction({ kind, fin }: Pick<LineItem, 'kind' | 'fin'>): EndAction | undefined {
  return kind === 'gk' && fin && Object.hasOwn(END_ACTION_HEADS, fin) ? fin : undefined
}

/** Where a line begins, and where its head is. */
export function endPoints({ x1, y1, x2, y2 }: LineItem): [start: Point, end: Point] {
  return [
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ]
}

/** Whether (`cx`, `cy`) lies on the path, where the ball bounces or is turned aside. A curve has it beside the path. */
export function hasControlOnPath(kind: LineItem['kind']): boolean {
  return kind === 'bounce' || kind === 'deflect'
}

/**
 * The bend of each curve, relative to the line between its ends. It is kept because it would be lost if the ends met
 * during a drag. It counts as long as `points` (both ends and the control point) are where they were.
 */
const bends = new WeakMap<LineItem, { bend: Point; points: readonly Point[] }>()

/**
 * Moves a curve's control point along with its ends, which were at `before`, so that the curve keeps its shape. The point
 * where a ball bounces or is deflected stays where it is on the field.
 */
export function moveBendWithEnds(line: LineItem, before: [Point, Point]): void {
  if (line.cx === undefined || line.cy === undefined || hasControlOnPath(line.kind)) return
  const ends = endPoints(line)
  // An end on a person's rim turns towards the bend, and the bend follows the end. Ignoring small changes stops this.
  if (areNear(ends, before, 0.001)) return
  const [control, wayBefore, wayNow] = [{ x: line.cx, y: line.cy }, wayBetween(before), wayBetween(ends)]
  const known = bends.get(line)
  const isKnown = known && areNear(known.points, [...before, control], 0.01)
  const bend = isKnown
    ? known.bend
    : lerpPoint({ x: 0, y: 0 }, toFrame(wayBefore, control), 1 / wayBefore.length)
  const { x, y } = fromFrame(wayNow, bend.x * wayNow.length, bend.y * wayNow.length)
  Object.assign(line, { cx: x, cy: y })
  bends.set(line, { bend, points: [...ends, { x, y }] })
}

function wayBetween([a, b]: [Point, Point]) {
  return { ...lerpPoint(a, b, 0.5), rot: bearing(a, b), length: Math.max(1, pointDistance(a, b)) }
}

function areNear(points: readonly Point[], others: readonly Point[], distance: number): boolean {
  return points.every((point, i) => pointDistance(point, others[i]!) < distance)
}

/** The point that shapes a line between its ends: a curve's control point, the bounce, the deflection. */
export function lineControlPoint(line: LineItem): Point {
  if (line.cx !== undefined && line.cy !== undefined) return { x: line.cx, y: line.cy }
  const [start, end] = endPoints(line)
  const along = direction(start, end)
  const length = pointDistance(start, end)
  if (line.kind === 'bounce') return lerpPoint(start, end, 0.62)
  if (line.kind === 'deflect') return shifted(lerpPoint(start, end, 0.6), along, 0, -0.2 * length)
  return shifted(lerpPoint(start, end, 0.5), along, 0, isCurvedKind(line.kind) ? -0.24 * length : 0)
}

interface LinePath {
  /** The path as painted, from start to end. */
  pts: Point[]
  /** Where the ball touches the ground, on lines with a bounce. */
  bounce?: Point
}

export function buildLinePath(line: LineItem, u = 1): LinePath {
  const { pts, bounce } = wholePath(line, u)
  return { pts: upToTarget(line, pts), bounce }
}

export function buildLineShapes(line: LineItem, theme: Theme, u: number): Shape[] {
  const colour = resolveColor(line.color, theme)
  if (line.kind === 'dim')
    return buildDimensionShapes(...endPoints(line), formatMetres(lineLength(line)), u, theme, colour)

  const info = lineKindInfo(line.kind)
  const action = endAction(line)
  const head = action ? END_ACTION_HEADS[action] : (info.hd ?? 'arrow')
  const width = (lookUp(WIDTHS, line.kind) ?? 0.2) * u
  const pen: Pen = { colour, paper: theme.bg, u, width, head: Math.max(0.95 * u, 3 * width) }

  const { pts, bounce } = buildLinePath(line, u)
  const tip = pts.at(-1)!
  const length = polylineLength(pts)
  const along = direction(pointAtLength(pts, length - Math.min(pen.head, 0.4 * length)), tip)
  const shaft = trimPolylineEnd(pts, UNDER_HEAD[head](pen))

  const shapes = action
    ? shaftWithAction(shaft, action, pen)
    : [stroke(line.kind === 'dribble' ? dribbleWave(shaft, 0.32 * u, 1.15 * u) : shaft, pen, 1, info.st)]
  if (bounce) shapes.push(...cross(bounce, { x: 1, y: 0 }, 0.32, 0.8, pen))
  if (line.kind === 'deflect') shapes.push(...ring(pts[1]!, pen))
  shapes.push(...HEADS[head](tip, along, pen))
  if (line.n) shapes.push(...numberBadge(line, pts, theme, pen))
  return shapes
}

/** Centre of the order number on a path made by `buildLinePath`. */
export function lineNumberPosition(line: LineItem, pts: readonly Point[]): Point {
  const { x, y } = lineNumberAnchor(line, pts)
  return { x: x + (line.ndx ?? 0), y: y + (line.ndy ?? 0) }
}

/** Radius of the order number's badge. */
export function lineNumberRadius(line: LineItem, u: number): number {
  return 0.62 * u * (line.off ? 0.65 : 0.55) * (line.ns || 1)
}

/** How a line is painted, in metres. */
interface Pen {
  colour: string
  /** What rings and badges are filled with. */
  paper: string
  u: number
  width: number
  /** Length of an arrow head. */
  head: number
}

/** Line widths in view units; every other kind has .2. */
const WIDTHS: Readonly<Record<string, number>> = {
  shot: 0.38,
  gk: 0.3,
  exit: 0.3,
  dribble: 0.17,
  plain: 0.16,
}

/** Dash and gap lengths in view units. Round ends turn the shortest dashes into dots. */
const DASHES: Readonly<Record<DashStyle, readonly number[]>> = {
  dash: [1.3, 0.5],
  run: [0.55, 0.42],
  dot: [0.01, 0.55],
  dashdot: [1.1, 0.38, 0.01, 0.38],
  dashdotdot: [1.1, 0.38, 0.01, 0.38, 0.01, 0.38],
}

/** How much of the shaft each head hides. */
const UNDER_HEAD: Readonly<Record<LineHead, (pen: Pen) => number>> = {
  arrow: ({ head }) => 0.7 * head,
  arrowbar: ({ u }) => 1.25 * u,
  dot: ({ u }) => 0.3 * u,
  cross: () => 0,
  fists: () => 0,
  none: () => 0,
}

const HEADS: Readonly<Record<LineHead, (tip: Point, along: Point, pen: Pen) => Shape[]>> = {
  arrow: (tip, along, pen) => [triangle(tip, along, pen.head, 0.31 * pen.head, pen)],
  arrowbar: (tip, along, pen) => [
    triangle(shifted(tip, along, -0.25 * pen.u), along, 1.05 * pen.u, 0.55 * pen.u, pen),
    bar(tip, along, 0.8, 1.25, pen),
  ],
  fists: (tip, along, pen) => [
    bar(tip, along, 0.62, 1.1, pen),
    bar(shifted(tip, along, -0.38 * pen.u), along, 0.62, 1.1, pen),
  ],
  cross: (tip, along, pen) => cross(tip, along, 0.48, 1.15, pen),
  dot: (tip, _, pen) => [disc(tip, 0.4 * pen.u, pen.colour)],
  none: () => [],
}

/** The path from end to end, including the part that the person at its end hides. */
function wholePath(line: LineItem, u: number): LinePath {
  const pair = besidePartner(line, u)
  if (pair) return { pts: quadSamples(pair[0], lerpPoint(...pair, 0.5), pair[1], 32) }
  const [start, end] = endPoints(line)
  const control = lineControlPoint(line)
  if (line.kind === 'deflect') return { pts: [start, control, end] }
  if (line.kind === 'bounce') {
    const along = direction(start, end)
    const hop = (a: Point, b: Point, height: number, steps: number) =>
      quadSamples(a, shifted(lerpPoint(a, b, 0.5), along, 0, -height * pointDistance(a, b)), b, steps)
    return {
      pts: [...hop(start, control, 0.42, 24), ...hop(control, end, 0.3, 18).slice(1)],
      bounce: control,
    }
  }
  if (line.pts?.length) return { pts: catmullRomSamples([start, ...line.pts, end]) }
  return { pts: quadSamples(start, control, end, 32) }
}

/** A line tied to a person stops where it reaches them: people stand above lines, and would hide its head. */
function upToTarget({ a2 }: LineItem, pts: Point[]): Point[] {
  const target = a2 && 'k' in a2 ? findItem(a2.id) : undefined
  if (target?.t !== 'tok') return pts
  const [way] = splitByEraser(pts, target, rimRadius(target) - 0.02)
  // A line that begins inside the rim is left whole.
  return way && way[0] === pts[0] ? way : pts
}

/** A movement's last stretch, up to 2.8 units, shows what the goalkeeper does there. */
function shaftWithAction(shaft: readonly Point[], action: EndAction, pen: Pen): Shape[] {
  const length = polylineLength(shaft)
  const [way, last] = splitPolylineAt(shaft, length - Math.min(0.45 * length, 2.8 * pen.u))
  const movement = stroke(way, pen, 1, 'dot')
  if (action !== 'deflect') return [movement, stroke(last, pen)]
  const [from, to] = [last[0]!, last.at(-1)!]
  const kink = shifted(lerpPoint(from, to, 0.5), direction(from, to), 0, 0.22 * pointDistance(from, to))
  return [movement, stroke([from, kink, to], pen), ...ring(kink, pen)]
}

/** A path that swings to both sides and runs straight into the arrow head. */
function dribbleWave(points: readonly Point[], swing: number, wavelength: number): Point[] {
  const straightFrom = polylineLength(points) - (1.4 * swing) / 0.3
  const wave = points.slice(0, 1)
  let walked = 0
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1]!, points[i]!]
    const along = direction(a, b)
    const length = pointDistance(a, b)
    const steps = Math.max(1, Math.ceil(length / (wavelength / 10)))
    for (let step = 1; step <= steps; step++) {
      const forward = (length * step) / steps
      const at = walked + forward
      const aside = at < straightFrom ? swing * Math.sin((2 * Math.PI * at) / wavelength) : 0
      wave.push(shifted(a, along, forward, aside))
    }
    walked += length
  }
  return wave
}

/** The order number in a ring of the line's colour. If it was moved away, a thin dashed line leads to it from the arrow. */
function numberBadge(line: LineItem, pts: readonly Point[], theme: Theme, pen: Pen): Shape[] {
  const [anchor, centre] = [lineNumberAnchor(line, pts), lineNumberPosition(line, pts)]
  const radius = lineNumberRadius(line, pen.u)
  const size = radius / 0.62
  const apart = pointDistance(anchor, centre)
  const badge: Shape[] = [
    disc(centre, radius, pen.paper),
    { d: circlePathD(centre.x, centre.y, radius), stroke: pen.colour, w: 0.14 * size },
    { txt: String(line.n), x: centre.x, y: centre.y, fs: 0.72 * size, color: theme.ink },
  ]
  if (apart <= radius) return badge
  const rim = lerpPoint(anchor, centre, 1 - radius / apart)
  const dash = `${round2(0.28 * pen.u)} ${round2(0.2 * pen.u)}`
  return [{ d: polylinePathD([anchor, rim]), stroke: pen.colour, w: 0.08 * pen.u, dash }, ...badge]
}

function lineNumberAnchor(line: LineItem, pts: readonly Point[]): Point {
  return pointAtLength(pts, polylineLength(pts) * (line.nt ?? (endAction(line) ? 0.3 : 0.5)))
}

/**
 * A pass and the pass back would cover each other: two straight lines with the same ends are shown side by
 * side, each to the right of its own way. Returns this line's shifted ends if it has such a partner.
 */
function besidePartner(line: LineItem, u: number): [Point, Point] | undefined {
  if (!isPairable(line)) return
  const items = boardContext.board?.items ?? []
  const partner = items.find(
    (item): item is LineItem =>
      item.t === 'line' &&
      near(item.x1 - line.x2, item.y1 - line.y2) &&
      near(item.x2 - line.x1, item.y2 - line.y1) &&
      item.id !== line.id &&
      isPairable(item),
  )
  // Sample lines in palette and legend are on no board, and have no partner.
  if (!partner || !items.includes(line)) return
  const [[start, end], [back, forth]] = [endPoints(line), endPoints(partner)]
  const [a, b] = [lerpPoint(start, forth, 0.5), lerpPoint(end, back, 0.5)]
  const along = direction(a, b)
  return [shifted(a, along, 0, PAIR_OFFSET * u), shifted(b, along, 0, PAIR_OFFSET * u)]
}

const PAIR_OFFSET = 0.4
const UNPAIRED: ReadonlySet<string> = new Set(['bounce', 'deflect', 'dim', 'plain'])

function isPairable(item: LineItem): boolean {
  return !item.pts?.length && !UNPAIRED.has(item.kind) && !isCurvedKind(item.kind)
}

/** Ends that are at most 30 cm apart count as the same. */
function near(dx: number, dy: number): boolean {
  return dx * dx + dy * dy <= 0.3 * 0.3
}

function stroke(points: readonly Point[], pen: Pen, width = 1, style?: DashStyle): Shape {
  const dash = style && DASHES[style].map(length => round2(length * pen.u)).join(' ')
  // Only the points that are needed: each is rounded to a centimetre, which would make a straight line uneven.
  const d = polylinePathD(simplifyPolyline(points, 0.002))
  return { d, stroke: pen.colour, w: width * pen.width, dash }
}

function bar(at: Point, along: Point, half: number, width: number, pen: Pen): Shape {
  return stroke([shifted(at, along, 0, -half * pen.u), shifted(at, along, 0, half * pen.u)], pen, width)
}

function cross(at: Point, along: Point, half: number, width: number, pen: Pen): Shape[] {
  const arm = half * pen.u
  return [1, -1].map(side =>
    stroke([shifted(at, along, -arm, -side * arm), shifted(at, along, arm, side * arm)], pen, width),
  )
}

function triangle(tip: Point, along: Point, length: number, half: number, pen: Pen): Shape {
  const corners = [tip, shifted(tip, along, -length, half), shifted(tip, along, -length, -half)]
  return { d: `${polylinePathD(corners)}Z`, fill: pen.colour }
}

function disc({ x, y }: Point, radius: number, fill: string): Shape {
  return { d: circlePathD(x, y, radius), fill }
}

function ring(at: Point, pen: Pen): Shape[] {
  return [disc(at, 0.3 * pen.u, pen.colour), disc(at, 0.15 * pen.u, pen.paper)]
}
