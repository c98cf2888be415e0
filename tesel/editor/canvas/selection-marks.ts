import { type Markup, svg } from '../../../common/markup.ts'
import { itemScale, KEEPER_ACTIONS } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import {
  buildLinePath,
  endPoints,
  hasControlOnPath,
  lineControlPoint,
  lineNumberPosition,
  lineNumberRadius,
} from '../../model/lines.ts'
import { formatMetres } from '../../model/measures.ts'
import { polylinePathD } from '../../model/path-data.ts'
import { lerpPoint, pointDistance, quadPoint } from '../../model/points.ts'
import { nearestFraction, pointAtLength, polylineLength } from '../../model/polyline.ts'
import { coneKeeper, coneReach, resolveConePoints } from '../../model/shot-cones.ts'
import { badgeOffset, ballOffset, TOKEN_RADIUS, tokenLabelPosition } from '../../model/tokens.ts'
import type { BoardItem, ConeItem, LineItem, Point, TokenItem } from '../../model/types.ts'
import { direction, directionAt, shifted } from '../../model/vector.ts'
import { ICON_SET } from '../controls/icons.ts'
import { isBendable } from '../items/item-kinds.ts'
import type { ItemFrame } from './item-frame.ts'
import { stageArea } from './viewport.ts'

/**
 * The marks on what is selected. White handles set ends and sizes; mint ones turn, bend, or belong to a shot cone. The
 * dragged handle is yellow.
 */

/** Keeps the marks at one size on the screen, whatever the zoom. */
export interface Scale {
  /** The length of a screen pixel in metres. */
  px: number
  /** By how much the board's view enlarges its items. */
  u: number
  /** Key of the dragged handle. */
  held?: string
}

export const MINT = '#9BF0A8'
export const INK = '#0B1A11'
/** Invisible, but touches hit it; with "none" they would pass through. */
const CLEAR = 'rgba(0,0,0,0)'

/** A round handle with room around it for the finger. */
export function handleSvg(
  key: string,
  { x, y }: Point,
  r: number,
  { held }: Scale,
  fill = '#FFFFFF',
): Markup {
  return svg`<g class="${held === key ? 'h act' : 'h'}" data-h="${key}"><circle cx="${x}" cy="${y}" r="${1.9 * r}" fill="${CLEAR}"/><circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" stroke="${INK}" stroke-width="${0.35 * r}"/></g>`
}

/** The marks on a selected line: its path, and the handles of its ends, bends and number. */
export function lineMarks(line: LineItem, scale: Scale): Markup {
  const { px, u } = scale
  const { pts } = buildLinePath(line, u)
  const [start, end] = endPoints(line)
  const number = line.n && numberRing(lineNumberPosition(line, pts), lineNumberRadius(line, u), scale)
  const ends = svg`${!line.cn && handleSvg('p1', start, 7 * px, scale)}${handleSvg('p2', end, 7 * px, scale)}`
  // The number's handle lies below the others: where they overlap, its rim can still be grabbed.
  return svg`${highlightSvg(line, scale)}${number}${ends}${isBendable(line) && bendMarks(line, pts, scale)}`
}

function numberRing(at: Point, r: number, scale: Scale): Markup {
  return ringSvg('num', { ...at, r }, { ...at, r: r + 7 * scale.px }, scale, { width: 1.6, dash: 3 })
}

function bendMarks(line: LineItem, pts: readonly Point[], scale: Scale): Markup {
  const bend = (key: string, at: Point) => handleSvg(key, at, 5.95 * scale.px, scale, MINT)
  if (!line.pts?.length || line.kind === 'bounce') return bend('mid', bendPlace(line, pts, scale))
  return svg`${line.pts.map((at, i) => bend(`q${i}`, at))}`
}

/** Where a line without `pts` can be bent: at the middle of its curve, or where the ball bounces or is deflected. */
export function lineMiddle(line: LineItem): Point {
  const control = lineControlPoint(line)
  if (hasControlOnPath(line.kind)) return control
  const [start, end] = endPoints(line)
  return quadPoint(start, control, end, 0.5)
}

/**
 * Where the handle that bends a line goes: in the line's middle; before the line's number if that is in the middle; or
 * beside a line that is too short. What counts is the distance between the line's ends: bending doesn't change that, so the
 * handle doesn't jump away from the finger.
 */
function bendPlace(line: LineItem, pts: readonly Point[], { px, u }: Scale): Point {
  const middle = lineMiddle(line)
  const number = line.n ? lineNumberPosition(line, pts) : null
  const apart = lineNumberRadius(line, u) + 18 * px
  const inTheWay = number && pointDistance(number, middle) < apart ? number : null
  const [start, end] = endPoints(line)
  if (pointDistance(start, end) / 2 > 20 * px + (inTheWay ? apart : 0))
    return inTheWay
      ? pointAtLength(pts, nearestFraction(pts, inTheWay) * polylineLength(pts) - apart)
      : middle
  const beside = (right: number) => shifted(middle, direction(start, end), 0, right * (apart + 4 * px))
  return number && pointDistance(number, beside(-1)) < apart ? beside(1) : beside(-1)
}

/** A line's path, highlighted. */
export function highlightSvg(line: LineItem, { px, u }: Scale): Markup {
  return svg`<path d="${polylinePathD(buildLinePath(line, u).pts)}" fill="none" stroke="${MINT}" stroke-opacity=".6" stroke-width="${6 * px}" stroke-linecap="round" pointer-events="none"/>`
}

/** The dashed outline of anything that is no line. */
export function boxSvg(corners: readonly Point[], { px }: Scale): Markup {
  return svg`<path d="${polylinePathD(corners)}Z" fill="none" stroke="${MINT}" stroke-width="${2 * px}" stroke-dasharray="${5 * px} ${4 * px}" pointer-events="none"/>`
}

/** The marks on a shot cone: its triangle, the three corners, and how far the goalkeeper in it reaches. */
export function coneMarks(cone: ConeItem, scale: Scale): Markup {
  const points = resolveConePoints(cone)
  const corners = ['ca', 'cb', 'cs'].map((key, i) => handleSvg(key, points[i]!, 5 * scale.px, scale, MINT))
  return svg`${boxSvg(points, scale)}${corners}${reachRingSvg(cone, scale)}`
}

function reachRingSvg(cone: ConeItem, scale: Scale): Markup {
  const keeper = cone.cov !== false && coneKeeper(cone)
  if (!keeper) return svg``
  const { px } = scale
  const reach = coneReach(cone)
  const [{ x, y }, rim] = [keeper, keeper.x + reach]
  const text = formatMetres(reach)
  const width = (8 * text.length + 16) * px
  const left = rim + 12 * px
  return svg`<g pointer-events="none"><circle cx="${x}" cy="${y}" r="${reach}" fill="none" stroke="${MINT}" stroke-width="${1.6 * px}" stroke-dasharray="${5 * px} ${4 * px}"/><path d="${polylinePathD([keeper, { x: rim, y }])}" stroke="${MINT}" stroke-width="${1.2 * px}"/><rect x="${left}" y="${y - 11 * px}" width="${width}" height="${22 * px}" rx="${6 * px}" fill="${INK}" stroke="${MINT}" stroke-width="${1.2 * px}"/><text x="${left + width / 2}" y="${y + 5 * px}" text-anchor="middle" font-size="${14 * px}" font-weight="700" fill="#FFFFFF">${text}</text></g>${handleSvg('reach', { x: rim, y }, 7 * px, scale, MINT)}`
}

/** The marks on any other item: its box and its handles. */
export function frameMarks(item: BoardItem, frame: ItemFrame, scale: Scale): Markup {
  const { px } = scale
  const box = boxSvg(frame.corners, scale)
  const size = (key: string, at: Point) => handleSvg(key, at, 7 * px, scale)
  const lowerRight = cornerHandlePoint(frame, 2, px)
  if (item.t === 'meas') return svg`${box}${!item.z && size('size', lowerRight)}`

  const rotateHandle = rotateHandlePoint(item, frame, scale)
  const turn = handleSvg('rot', rotateHandle, 7 * px, scale, MINT)
  if (item.t === 'zone') return svg`${box}${size('size', lowerRight)}${turn}`
  const badges = item.t === 'tok' ? badgeMarks(item, rotateHandle, scale) : undefined
  // The handle for the size lies further out than the grips of the badges.
  const least = boardContext.touchUI && badges?.text ? 42 : 24
  return svg`${box}${badges}${size('scale', scaleHandlePoint(frame, rotateHandle, px, least))}${turn}`
}

/**
 * Where the handle for an item's size goes: at the lower right; or, if that is off the stage or too close to the handle that
 * turns the item, at another corner or further out.
 */
function scaleHandlePoint(frame: ItemFrame, rotateHandle: Point, px: number, least: number): Point {
  const { left, top, right, bottom } = stageArea()
  const isFree = (at: Point) =>
    pointDistance(at, rotateHandle) > 26 * px &&
    Math.min(at.x - left, right - at.x, at.y - top, bottom - at.y) > 9 * px
  const places = (out: number, ...corners: number[]) =>
    corners.map(corner => cornerHandlePoint(frame, corner, px, out))
  const all = [...places(least, 2, 3), ...places(48, 2, 3, 1, 0), ...places(72, 2, 3, 1, 0)]
  return all.find(isFree) ?? all[0]!
}

/** A corner, or a point further out on a small item, which its handles would otherwise cover. */
function cornerHandlePoint({ corners }: ItemFrame, corner: number, px: number, least = 24): Point {
  const middle = lerpPoint(corners[0], corners[2], 0.5)
  const at = corners[corner]!
  return shifted(middle, direction(middle, at), Math.max(least * px, pointDistance(middle, at)))
}

/** Where the handle that turns an item goes: in front of a person's face, and beyond the top of any other item. */
function rotateHandlePoint(item: BoardItem, { corners, center }: ItemFrame, { px, u }: Scale): Point {
  if (item.t === 'tok')
    return shifted(item, directionAt(item.rot || 0), TOKEN_RADIUS * u * itemScale(item) * 1.5 + 18 * px)
  const top = lerpPoint(corners[0], corners[1], 0.5)
  return shifted(top, direction(center, top), 18 * px)
}

/** A yellow padlock at the upper right of a selected item that is locked. */
export function lockMarkSvg(item: BoardItem, frame: ItemFrame | null, { px }: Scale): Markup {
  const points = item.t === 'line' ? endPoints(item) : (frame?.corners ?? [])
  if (!points.length) return svg``
  const x = Math.max(...points.map(point => point.x))
  const y = Math.min(...points.map(point => point.y))
  const size = (12 / 24) * px
  return svg`<g pointer-events="none"><circle cx="${x}" cy="${y}" r="${9 * px}" fill="#F2C230" stroke="${INK}" stroke-width="${1.3 * px}"/><g transform="translate(${x - 12 * size} ${y - 12 * size}) scale(${size.toFixed(5)})" fill="none" stroke="#14261B" stroke-width="2.4" stroke-linecap="round" stroke-linejoin="round">${ICON_SET.candado.drawing}</g></g>`
}

interface Disc extends Point {
  r: number
}

/** The marks on a badge that can be dragged: a dashed ring around it, and an invisible disc by which it is grabbed. */
function ringSvg(
  key: string,
  ring: Disc,
  grip: Disc,
  { px, held }: Scale,
  { width = 1.4, dash = 2.5 } = {},
): Markup {
  const colour = held === key ? '#FFC83D' : MINT
  return svg`<circle data-mv="${key}" cx="${ring.x}" cy="${ring.y}" r="${ring.r}" fill="none" stroke="${colour}" stroke-width="${width * px}" stroke-dasharray="${dash * px} ${dash * px}" pointer-events="none"/>${gripSvg(key, grip)}`
}

function gripSvg(key: string, { x, y, r }: Disc): Markup {
  return svg`<circle class="mv" data-h="${key}" cx="${x}" cy="${y}" r="${r}" fill="${CLEAR}"/>`
}

/**
 * Where a badge is grabbed. On touch screens this is further out than the badge, as a finger on the person moves the person;
 * if the handle that turns the person is in the way, it is even beyond that handle.
 */
function gripOf(token: TokenItem, badge: Disc, rotateHandle: Point, { px }: Scale): Disc {
  if (!boardContext.touchUI) return badge
  const out = (least: number) =>
    shifted(token, direction(token, badge), Math.max(least, pointDistance(token, badge)))
  const near = out(20 * px)
  const at =
    pointDistance(near, rotateHandle) < 16 * px ? out(pointDistance(token, rotateHandle) + 24 * px) : near
  return { ...at, r: Math.max(10 * px, badge.r) }
}

/** The marks by which a person's step number, action, ball and role label can each be dragged to another side. */
function badgeMarks(token: TokenItem, rotateHandle: Point, scale: Scale): Markup {
  const { u } = scale
  const g = itemScale(token)
  const ring = (key: string, { x, y }: Point, radius: number) => {
    const badge = { x: token.x + x * g, y: token.y + y * g, r: radius * u * g }
    return ringSvg(key, badge, gripOf(token, badge, rotateHandle, scale), scale)
  }
  return svg`${(token.pg || token.pn) && ring('bstep', badgeOffset(token.sc ?? 'tl', u), 0.62)}${
    token.act &&
    Object.hasOwn(KEEPER_ACTIONS, token.act) &&
    ring('bact', badgeOffset(token.ac ?? 'tr', u), 0.62)
  }${token.ball && ring('bball', ballOffset(token, u), 0.55)}${token.label && labelBox(token, rotateHandle, scale)}`
}

/** Width of a role label in metres, on a token of normal size. */
function labelWidth(label: string, u: number): number {
  return Math.max(1.4, 0.5 * Math.min(8, [...label].length)) * u
}

/** The middle of a role label, relative to its token. (`tokenLabelPosition` may give the left or right end.) */
export function labelMiddle(token: TokenItem, u: number): Point {
  const { x, y, a } = tokenLabelPosition(token, u)
  const half = labelWidth(String(token.label), u) / 2
  return { x: a === 'end' ? x - half : a === 'start' ? x + half : x, y }
}

function labelBox(token: TokenItem, rotateHandle: Point, scale: Scale): Markup {
  const { px, u, held } = scale
  const g = itemScale(token)
  const { x, y } = labelMiddle(token, u)
  const [half, width] = [0.55 * u * g, labelWidth(String(token.label), u) * g + 0.4 * u]
  const middle = { x: token.x + x * g, y: token.y + y * g, r: half }
  const colour = held === 'lbl' ? '#FFC83D' : MINT
  // A finger on the person moves the person, even where the label covers them.
  const [grip, hit] = boardContext.touchUI
    ? [gripSvg('lbl', gripOf(token, middle, rotateHandle, scale)), svg`pointer-events="none"`]
    : ['', svg`class="mv" data-h="lbl"`]
  return svg`${grip}<rect ${hit} x="${middle.x - width / 2}" y="${middle.y - half}" width="${width}" height="${2 * half}" rx="${0.6 * half}" fill="${CLEAR}" stroke="${colour}" stroke-width="${1.5 * px}" stroke-dasharray="${3 * px} ${3 * px}"/>`
}
