import { type Anchor, anchorRef, findNearestAnchor } from '../../model/anchors.ts'
import { isCurvedKind, LINE_PAIRS, lineKindInfo } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import { isRoundZone } from '../../model/measures.ts'
import { lerpPoint, pointDistance, round2 } from '../../model/points.ts'
import { lookUp, makeId } from '../../model/records.ts'
import { snapToGrid } from '../../model/snap.ts'
import type { LineItem, LineKind, MeasureItem, Point, ZoneItem, ZoneShape } from '../../model/types.ts'
import { direction, shifted, toFrame } from '../../model/vector.ts'
import { curve } from './item-kinds.ts'

/** Makes the items that are drawn from one point to another, and finds what their ends snap to. */

export interface DrawnEnd {
  at: Point
  /** What it is tied to. */
  anchor: Anchor | null
}

/** Puts an end on the nearest anchor, or else on the grid. Anchors of the item `skip` don't count. */
export function snapEnd(p: Point, skip?: string): DrawnEnd {
  const anchor = findNearestAnchor(p, skip)
  return anchor ? { at: { x: anchor.x, y: anchor.y }, anchor } : { at: snapToGrid(p), anchor }
}

/** The far end of a line. It never comes to rest on its start: a line without length would not be seen. */
export function snapLineEnd(p: Point, start: DrawnEnd): DrawnEnd {
  const end = snapEnd(p, start.anchor?.id)
  return areTogether(end.at, start.at) ? { at: p, anchor: null } : end
}

export function areTogether(a: Point, b: Point): boolean {
  return pointDistance(a, b) < 0.02
}

export function newLine(
  kind: LineItem['kind'],
  start: DrawnEnd,
  end: DrawnEnd,
  more: Partial<LineItem> = {},
): LineItem {
  const line: LineItem = {
    id: makeId(),
    t: 'line',
    kind,
    color: lineKindInfo(kind).c,
    x1: round2(start.at.x),
    y1: round2(start.at.y),
    x2: round2(end.at.x),
    y2: round2(end.at.y),
    ...more,
  }
  if (start.anchor) line.a1 = anchorRef(start.anchor)
  if (end.anchor) line.a2 = anchorRef(end.anchor)
  if (isCurvedKind(kind) && !line.pts) curve(line)
  return line
}

/** Two lines side by side, there and back. They are tied to items only, not to the ends of other lines. */
export function newLinePair(pair: string, start: DrawnEnd, end: DrawnEnd): LineItem[] {
  const { a, b } = lookUp(LINE_PAIRS, pair)!
  return [pairedLine(a, start, end), pairedLine(b, end, start)]
}

/** Half the distance between the lines of a pair, in metres. */
const HALF_GAP = 0.5

function pairedLine(kind: LineKind, from: DrawnEnd, to: DrawnEnd): LineItem {
  const along = direction(from.at, to.at)
  const [start, end] = [from, to].map(({ at, anchor }): DrawnEnd => {
    const isOnItem = anchor && 'k' in anchor
    return isOnItem ? { at, anchor } : { at: shifted(at, along, 0, HALF_GAP), anchor: null }
  })
  // Each line has its number near its own start (`nt`), so that the two numbers don't stand side by side.
  return newLine(kind, start!, end!, { nt: 0.3, off: HALF_GAP })
}

/** A rectangle or ellipse between two corners, or a circle around the first point; never too small to grab. */
export function newZone(shape: ZoneShape, a: Point, b: Point): ZoneItem {
  return { id: makeId(), t: 'zone', shape, ...area(shape === 'circle', a, b, 1), rot: 0, color: '#F2C230' }
}

export function newMeasure(kind: MeasureItem['kind'], a: Point, b: Point): MeasureItem {
  const isCircle = kind === 'diam'
  return { id: makeId(), t: 'meas', kind, shape: isCircle ? 'circle' : 'rect', ...area(isCircle, a, b, 0) }
}

/** The uppermost zone that holds a point. */
export function zoneAt(p: Point): ZoneItem | undefined {
  return boardContext.board?.items.findLast((item): item is ZoneItem => item.t === 'zone' && holds(item, p))
}

function area(round: boolean, a: Point, b: Point, least: number) {
  const centre = round ? a : lerpPoint(a, b, 0.5)
  const diameter = 2 * Math.max(least, pointDistance(a, b))
  return {
    x: round2(centre.x),
    y: round2(centre.y),
    w: round2(round ? diameter : Math.max(least, Math.abs(b.x - a.x))),
    h: round2(round ? diameter : Math.max(least, Math.abs(b.y - a.y))),
  }
}

export function holds(zone: ZoneItem, p: Point): boolean {
  const inside = toFrame(zone, p)
  const [x, y] = [(2 * inside.x) / zone.w, (2 * inside.y) / zone.h]
  return isRoundZone(zone) ? x * x + y * y <= 1 : Math.abs(x) <= 1 && Math.abs(y) <= 1
}
