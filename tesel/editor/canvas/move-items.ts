import { type Markup, svg } from '../../../common/markup.ts'
import { type Anchor, anchorKey, anchorPoints, anchorRef, findNearestAnchor } from '../../model/anchors.ts'
import { boardContext } from '../../model/context.ts'
import { itemsCentre } from '../../model/fit.ts'
import { polylinePathD } from '../../model/path-data.ts'
import { pointDistance, round2 } from '../../model/points.ts'
import { type Snapped, snapToConeBisector, snapToGrid, snapToGuides } from '../../model/snap.ts'
import { stepGroupMembers } from '../../model/steps.ts'
import type { BoardItem, LineItem, Point, TokenItem, ZoneItem } from '../../model/types.ts'
import { shiftPoints } from '../items/item-points.ts'
import { MINT } from './selection-marks.ts'

/**
 * Where moved items come to rest. `copy` is the item as it was when the drag began, `by` the whole way that
 * the pointer has gone since.
 */

/** What a moved item has found to rest on. */
export interface SnapResult {
  /** Names what it rests on: the phone vibrates when that changes. */
  found?: string | null
  /** What it is about to be tied to. */
  hot?: Anchor
  /** What to draw while it rests there: lines through its place, or a mark. */
  guides?: Snapped
  mark?: Markup
}

export function moveItem(item: BoardItem, copy: BoardItem, by: Point): SnapResult {
  if (item.t === 'line') return moveLine(item, copy as LineItem, by)
  // A shot cone follows its shooter and the goal, and the measure of a zone follows the zone.
  if (item.t === 'cone' || item.x === undefined || item.y === undefined) return {}
  shiftPoints(item, copy, by)
  return (
    (item.t === 'zone' && meetAnchor(item)) ||
    ((item.t === 'tok' || item.t === 'mat') && standOnBisector(item)) ||
    (item.t === 'tok' && standOnStep(item, copy as TokenItem)) ||
    lineUp(item as BoardItem & Point)
  )
}

/**
 * Moves several items together. `held` is the index of the item under the finger, which snaps to the grid if the middle of
 * all items lines up with nothing.
 */
export function moveItems(
  items: readonly BoardItem[],
  copies: readonly BoardItem[],
  by: Point,
  held: number,
): SnapResult {
  const centre = itemsCentre(copies)
  // The middle of all items may line up with other items or the view's middle (`ax`, `ay`), or with a quarter of the view
  // (`qx`, `qy`), but not with the grid.
  const guides =
    centre &&
    snapToGuides(
      centre.x + by.x,
      centre.y + by.y,
      items.map(({ id }) => id),
      true,
      true,
    )
  let way = guides ? { x: guides.x - centre.x, y: guides.y - centre.y } : by
  const grip = copies[held]!
  const aligned = guides && (guides.ax || guides.ay || guides.qx || guides.qy)
  if (!aligned && 'x' in grip && grip.x !== undefined && grip.y !== undefined) {
    const onGrid = snapToGrid({ x: grip.x + way.x, y: grip.y + way.y })
    way = { x: onGrid.x - grip.x, y: onGrid.y - grip.y }
  }
  for (const [i, item] of items.entries()) shiftPoints(item, copies[i]!, way)
  return guides ? { guides, found: alignment(guides) } : {}
}

/** Moves a line and unties it. If an end comes near to an anchor, it is tied there, and the whole line moves along. */
function moveLine(line: LineItem, copy: LineItem, by: Point): SnapResult {
  delete line.a1
  delete line.a2
  shiftPoints(line, copy, by)
  const ends = (['1', '2'] as const).map(end => {
    const at = { x: copy[`x${end}`] + by.x, y: copy[`y${end}`] + by.y }
    const anchor = findNearestAnchor(at, null, line.id)
    return { end, at, anchor, away: anchor ? pointDistance(at, anchor) : Number.POSITIVE_INFINITY }
  })
  const [first, second] = ends[1]!.away < ends[0]!.away ? [ends[1]!, ends[0]!] : [ends[0]!, ends[1]!]
  if (!first.anchor) {
    shiftPoints(line, copy, add(by, toGrid(ends.map(({ at }) => at))))
    return {}
  }

  const way = add(by, offsetBetween(first.at, first.anchor))
  shiftPoints(line, copy, way)
  line[`a${first.end}`] = anchorRef(first.anchor)
  const far = { x: line[`x${second.end}`], y: line[`y${second.end}`] }
  // The other end is tied, too, if it now lies almost exactly on an anchor.
  const other = findNearestAnchor(far, first.anchor.id, line.id)
  if (other && pointDistance(far, other) <= 6 / boardContext.ppu()) {
    line[`a${second.end}`] = anchorRef(other)
    Object.assign(line, { [`x${second.end}`]: other.x, [`y${second.end}`]: other.y })
  }
  return { hot: first.anchor, found: anchorKey(first.anchor) }
}

/** The shortest way that brings one of the points to the grid. `snapToGrid` leaves a point in place if no line is near. */
function toGrid(points: readonly Point[]): Point {
  const ways = points.map(p => offsetBetween(p, snapToGrid(p))).filter(({ x, y }) => x || y)
  const length = ({ x, y }: Point) => Math.hypot(x, y)
  return ways.sort((a, b) => length(a) - length(b))[0] ?? { x: 0, y: 0 }
}

/** Snaps the corner or middle of a zone to the anchor of another item. */
function meetAnchor(zone: ZoneItem): SnapResult | undefined {
  let nearest: { way: Point; away: number; anchor: Anchor } | undefined
  for (const at of anchorPoints(zone)) {
    const anchor = findNearestAnchor(at, zone.id)
    const away = anchor ? pointDistance(at, anchor) : Number.POSITIVE_INFINITY
    if (anchor && away < (nearest?.away ?? Number.POSITIVE_INFINITY))
      nearest = { way: offsetBetween(at, anchor), away, anchor }
  }
  if (!nearest) return
  shiftPoints(zone, zone, nearest.way)
  return { hot: nearest.anchor, found: `z${anchorKey(nearest.anchor)}` }
}

/** Snaps an item to the bisector of a shot cone, where goalkeepers stand. */
function standOnBisector(item: BoardItem & Point): SnapResult | undefined {
  const at = snapToConeBisector(item, item)
  if (!at) return
  putAt(item, at)
  const width = 3 / boardContext.ppu()
  return {
    found: 'bis',
    mark: svg`<path d="${polylinePathD([at.S, at.M])}" stroke="${MINT}" stroke-width="${width}" stroke-opacity=".9" pointer-events="none"/>`,
  }
}

/** Snaps a person to another of their positions: both are then shown as one token, with the numbers of all steps. */
function standOnStep(token: TokenItem, copy: TokenItem): SnapResult | undefined {
  if (!token.pg) return
  const reach = 20 / boardContext.ppu()
  const other = stepGroupMembers(token.pg).find(step => step !== token && pointDistance(step, token) < reach)
  // On the other position, the token has its step number in the same corner as that one; elsewhere, in its own corner.
  const corner = (other ?? copy).sc
  if (corner) token.sc = corner
  else delete token.sc
  if (!other) return
  putAt(token, other)
  return { found: `pos${other.id}` }
}

function lineUp(item: BoardItem & Point): SnapResult {
  const guides = snapToGuides(item.x, item.y, [item.id], true)
  putAt(item, guides)
  return { guides, found: alignment(guides) }
}

function alignment({ x, y, ax, ay }: Snapped): string | null {
  return `${ax ? `x${x.toFixed(2)}` : ''}${ay ? `y${y.toFixed(2)}` : ''}` || null
}

function putAt(item: Point, { x, y }: Point): void {
  item.x = round2(x)
  item.y = round2(y)
}

function offsetBetween(from: Point, to: Point): Point {
  return { x: to.x - from.x, y: to.y - from.y }
}

function add(a: Point, b: Point): Point {
  return { x: a.x + b.x, y: a.y + b.y }
}
