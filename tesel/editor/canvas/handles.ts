import { clamp } from '../../../common/clamp.ts'
import { type Anchor, anchorRef, findNearestAnchor } from '../../model/anchors.ts'
import { itemScale, KEEPER_ACTIONS } from '../../model/catalog.ts'
import { findItem, viewUnit } from '../../model/context.ts'
import { buildLinePath, endAction, endPoints, hasControlOnPath, moveBendWithEnds } from '../../model/lines.ts'
import { pointDistance, round2 } from '../../model/points.ts'
import { nearestFraction, pointAtLength, polylineLength } from '../../model/polyline.ts'
import { CONE_SHOT_MIN_FRACTION, coneAxis, coneKeeper } from '../../model/shot-cones.ts'
import { type Snapped, snapAngle, snapToGrid, snapToGuides } from '../../model/snap.ts'
import { BALL_CORNERS, BALL_DIRECTIONS, ballDirection } from '../../model/tokens.ts'
import type { BoardItem, Corner, LineItem, Point, TokenItem } from '../../model/types.ts'
import { toFrame } from '../../model/vector.ts'
import { areTogether } from '../items/create.ts'
import { labelMiddle, lineMiddle } from './selection-marks.ts'

/** What the handles of a selected item do to it. `selection-marks.ts` draws them and gives them their keys. */

interface HandleDrag {
  /** The item as it was when the drag began, and where the finger came down. */
  copy: BoardItem
  press: Point
}

/** Moves the handle `key` to `p`. If the handle bends a line, returns the guides to show. */
export function applyHandleDrag(
  item: BoardItem,
  key: string,
  drag: HandleDrag,
  p: Point,
): Snapped | undefined {
  if (item.t === 'line') {
    if (key === 'num') moveNumber(item, p)
    else if (key === 'mid') return bendMiddle(item, drag, p)
    else if (key.startsWith('q')) return moveBend(item, Number(key.slice(1)), p)
    return
  }
  // How far the goalkeeper in a shot cone reaches, in metres.
  if (key === 'reach' && item.t === 'cone') {
    const keeper = coneKeeper(item)
    if (keeper) item.reach = clamp(Math.round(10 * pointDistance(p, keeper)) / 10, 0.5, 4)
  } else if (item.t === 'tok' && Object.hasOwn(TOKEN_PARTS, key)) {
    TOKEN_PARTS[key]!(item, p, drag)
  } else if (key === 'rot') turn(item, drag.copy as Placed, p)
  else if (key === 'scale') scale(item as Placed, drag, p)
  else if (key === 'size') resize(item as Placed, drag, p)
}

/** Moves a line's end to `p`. If there is an anchor near `p`, ties the end to it and returns it. */
export function moveLineEnd(line: LineItem, end: '1' | '2', p: Point): Anchor | null {
  // The shot line of a shot cone always starts at the shooter: only its length can be changed.
  if (line.cn) {
    if (end === '2') lengthenShot(line, p)
    return null
  }
  const before = endPoints(line)
  const other = end === '1' ? '2' : '1'
  // Both ends can't be tied to the same item. (Without `k`, the other end is tied to a line.)
  const tied = line[`a${other}`]
  const found = findNearestAnchor(p, tied && 'k' in tied ? tied.id : null, line.id)
  const far = { x: line[`x${other}`], y: line[`y${other}`] }
  const rest = found ?? snapToGrid(p)
  // With both ends on one point, the line could not be seen.
  const [at, anchor] = areTogether(rest, far) ? [p, null] : [rest, found]
  if (anchor) line[`a${end}`] = anchorRef(anchor)
  else delete line[`a${end}`]
  line[`x${end}`] = round2(at.x)
  line[`y${end}`] = round2(at.y)
  moveBendWithEnds(line, before)
  return anchor
}

type Placed = BoardItem & Point & { rot?: number; s?: number; w?: number; h?: number }

const TOKEN_PARTS: Readonly<Record<string, (token: TokenItem, p: Point, drag: HandleDrag) => void>> = {
  bball: moveBall,
  bstep: (token, p) => moveBadge(token, p, 'sc'),
  bact: (token, p) => moveBadge(token, p, 'ac'),
  lbl: moveLabel,
}

/** Whether a handle moves something that belongs to a person: the ball, a badge or the label. */
export function isTokenPart(key = ''): boolean {
  return Object.hasOwn(TOKEN_PARTS, key)
}

const DEFAULT_CORNERS = { sc: 'tl', ac: 'tr' } as const

/** Moves a line's number along the line; pulled away, it stands beside the line. */
function moveNumber(line: LineItem, p: Point): void {
  const u = viewUnit()
  const { pts } = buildLinePath(line, u)
  const share = clamp(nearestFraction(pts, p), 0.1, 0.9)
  const at = pointAtLength(pts, share * polylineLength(pts))
  const isOnLine = pointDistance(p, at) < 0.7 * u
  line.nt = round3(share)
  delete line.ndx
  delete line.ndy
  // Older boards have the offset in these fields.
  for (const field of ['nox', 'noy']) Reflect.deleteProperty(line, field)
  if (!isOnLine) Object.assign(line, { ndx: round2(p.x - at.x), ndy: round2(p.y - at.y) })
  // The middle is the default, which isn't stored; lines that end in a goalkeeper's action have another.
  else if (Math.abs(share - 0.5) < 0.04 && !endAction(line)) delete line.nt
}

function moveBend(line: LineItem, index: number, p: Point): Snapped {
  const guides = snapToGuides(p.x, p.y, [line.id], false)
  line.pts = line.pts?.map((bend, i) => (i === index ? { x: round2(guides.x), y: round2(guides.y) } : bend))
  return guides
}

/** The handle may stand beside the line's middle, so the middle moves by as much as the finger. */
function bendMiddle(line: LineItem, { copy, press }: HandleDrag, p: Point): Snapped {
  const middle = lineMiddle(copy as LineItem)
  const guides = snapToGuides(middle.x + p.x - press.x, middle.y + p.y - press.y, [line.id], false)
  // A curve's control point lies twice as far out as its middle.
  const control = hasControlOnPath(line.kind)
    ? guides
    : { x: 2 * guides.x - (line.x1 + line.x2) / 2, y: 2 * guides.y - (line.y1 + line.y2) / 2 }
  Object.assign(line, { cx: round2(control.x), cy: round2(control.y) })
  return guides
}

function lengthenShot(line: LineItem, p: Point): void {
  const cone = findItem(line.cn)
  if (cone?.t !== 'cone') return
  const { S, ux, uy, len } = coneAxis(cone)
  const along = (p.x - S.x) * ux + (p.y - S.y) * uy
  line.cf = round3(clamp(along / len, CONE_SHOT_MIN_FRACTION, 1))
}

/** Puts the ball on the person's side where the finger is, unless a badge is there. */
function moveBall(token: TokenItem, p: Point): void {
  const degrees = bearing(token, p)
  // The angle between each direction and the finger's.
  const turns = BALL_DIRECTIONS.map(direction => Math.abs(((direction - degrees + 540) % 360) - 180))
  const direction = turns.indexOf(Math.min(...turns))
  const corner = BALL_CORNERS[direction]
  if (corner && (corner === stepCorner(token) || corner === actionCorner(token))) return
  // Direction 3, the lower right, is the default, which isn't stored.
  if (direction === 3) delete token.bp
  else token.bp = direction
}

/** Moves a badge to the corner where the finger is, unless another badge or the ball is there. */
function moveBadge(token: TokenItem, p: Point, field: 'sc' | 'ac'): void {
  const corner: Corner = `${p.y < token.y ? 't' : 'b'}${p.x < token.x ? 'l' : 'r'}`
  const other = field === 'sc' ? actionCorner(token) : stepCorner(token)
  const ball = token.ball ? BALL_CORNERS[ballDirection(token)] : undefined
  if (corner === other || corner === ball) return
  if (corner === DEFAULT_CORNERS[field]) delete token[field]
  else token[field] = corner
}

function stepCorner({ pg, pn, sc = DEFAULT_CORNERS.sc }: TokenItem): Corner | undefined {
  return pg || pn ? sc : undefined
}

function actionCorner({ act, ac = DEFAULT_CORNERS.ac }: TokenItem): Corner | undefined {
  return act && Object.hasOwn(KEEPER_ACTIONS, act) ? ac : undefined
}

function moveLabel(token: TokenItem, p: Point, { copy, press }: HandleDrag): void {
  const from = labelMiddle(copy as TokenItem, viewUnit())
  const scale = itemScale(token)
  token.lo = {
    x: round2(from.x + (p.x - press.x) / scale),
    y: round2(from.y + (p.y - press.y) / scale),
  }
  // `la`, the side found automatically, doesn't count any more.
  delete token.la
}

function turn(item: BoardItem, copy: Placed, p: Point): void {
  if (!('rot' in item)) return
  // A person looks towards the handle; on other items the handle marks the top.
  item.rot = round2(snapAngle(bearing(copy, p) + (item.t === 'tok' ? 0 : 90)))
}

function scale(item: Placed, { copy, press }: HandleDrag, p: Point): void {
  const from = copy as Placed
  const growth = pointDistance(p, from) / Math.max(0.01, pointDistance(press, from))
  item.s = clamp(round2((from.s || 1) * growth), 0.4, 3)
}

/** The dragged corner follows the finger, and the opposite one moves as far the other way. */
function resize(item: Placed, { copy, press }: HandleDrag, p: Point): void {
  const { w = 0, h = 0 } = copy as Placed
  const [from, to] = [toFrame(item, press), toFrame(item, p)]
  const [x, y] = [w / 2 + to.x - from.x, h / 2 + to.y - from.y]
  const isCircle = 'shape' in item && item.shape === 'circle'
  const size = (length: number) => Math.max(1, round2(length))
  // A circle is dragged by the corner of the square around it.
  const diameter = size(Math.hypot(x, y) * Math.SQRT2)
  Object.assign(
    item,
    isCircle ? { w: diameter, h: diameter } : { w: size(2 * Math.abs(x)), h: size(2 * Math.abs(y)) },
  )
}

function bearing(from: Point, to: Point): number {
  return (Math.atan2(to.y - from.y, to.x - from.x) * 180) / Math.PI
}

function round3(value: number): number {
  return Math.round(value * 1000) / 1000
}
