import { FIELD_VIEWS } from './catalog.ts'
import { endPoints } from './lines.ts'
import { lookUp } from './records.ts'
import { resolveConePoints } from './shot-cones.ts'
import type { BoardItem, Point } from './types.ts'

/** How much of the field items take up, and how they are brought into another view. */

/** The points by which an item is judged to lie inside or outside an area. */
export function itemPoints(item: BoardItem): Point[] {
  if (item.t === 'cone') return resolveConePoints(item).map(({ x, y }) => ({ x, y }))
  if (item.t === 'line')
    return [
      ...endPoints(item),
      ...(item.cx !== undefined && item.cy !== undefined ? [{ x: item.cx, y: item.cy }] : []),
      ...(item.pts ?? []),
    ]
  if (item.t === 'zone') return corners(item)
  return [{ x: item.x ?? Number.NaN, y: item.y ?? Number.NaN }]
}

/** The middle of the area that items take up. Shot cones and measures of zones don't count: they depend on other items. */
export function itemsCentre(items: readonly BoardItem[]): Point | null {
  const points = items.flatMap(item => {
    if (item.t === 'cone') return []
    if (item.t === 'line') return [...endPoints(item), ...(item.pts ?? [])]
    return 'w' in item && item.w !== undefined ? corners(item as Area) : itemPoints(item)
  })
  const area = boundsOf(points)
  return area && { x: (area.left + area.right) / 2, y: (area.top + area.bottom) / 2 }
}

export interface Bounds {
  left: number
  top: number
  right: number
  bottom: number
}

/** The area around all points. Those with NaN don't count: a measure that belongs to a zone has no position of its own. */
export function boundsOf(points: readonly Point[]): Bounds | null {
  const placed = points.filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y))
  if (!placed.length) return null
  const area = { left: Infinity, top: Infinity, right: -Infinity, bottom: -Infinity }
  for (const { x, y } of placed) {
    area.left = Math.min(area.left, x)
    area.right = Math.max(area.right, x)
    area.top = Math.min(area.top, y)
    area.bottom = Math.max(area.bottom, y)
  }
  return area
}

/**
 * Moves and shrinks items that reach beyond a view until they lie inside it with some room around.
 * People, materials and texts keep their size. Returns whether anything moved.
 */
export function fitItemsToView(items: readonly BoardItem[], view: string): boolean {
  const field = lookUp(FIELD_VIEWS, view)
  const area = boundsOf(items.flatMap(itemPoints))
  if (!field || !area) return false
  const [x, y, w, h] = field.vb
  const margin = 2.4 * field.u
  // Items that stood on the field must not come to lie behind the goal line.
  const top = view === 'libre' ? y + margin : Math.max(y + margin, Math.min(0, area.top))
  const room = { left: x + margin, right: x + w - margin, top, bottom: y + h - margin }
  if (
    area.left >= room.left &&
    area.right <= room.right &&
    area.top >= room.top &&
    area.bottom <= room.bottom
  )
    return false

  const [width, height] = [Math.max(0.01, area.right - area.left), Math.max(0.01, area.bottom - area.top)]
  const scale = Math.min(1, (room.right - room.left) / width, (room.bottom - room.top) / height)
  const across = moveToFit(area.left, area.right, room.left, room.right, scale)
  const down = moveToFit(area.top, area.bottom, room.top, room.bottom, scale)
  for (const item of items) moveItem(item, across, down, scale)
  return true
}

/** A rectangle; (x, y) is its middle. */
export interface Area extends Point {
  w: number
  h: number
}

/** Two opposite corners, as if the area weren't turned. */
export function corners({ x, y, w, h }: Area): Point[] {
  return [
    { x: x - w / 2, y: y - h / 2 },
    { x: x + w / 2, y: y + h / 2 },
  ]
}

type Move = (value: number) => number

/** How coordinates change when a stretch is scaled about its middle and shifted, if needed, to lie between two limits. */
function moveToFit(from: number, to: number, least: number, most: number, scale: number): Move {
  const half = ((to - from) / 2) * scale
  const middle = (from + to) / 2
  const target = Math.min(most - half, Math.max(least + half, middle))
  return value => target + (value - middle) * scale
}

function moveItem(item: BoardItem, across: Move, down: Move, scale: number): void {
  const move = (point: Point) => ({ x: across(point.x), y: down(point.y) })
  if (item.t === 'cone') {
    item.pts = item.pts?.map(move)
  } else if (item.t === 'line') {
    ;[item.x1, item.y1, item.x2, item.y2] = [across(item.x1), down(item.y1), across(item.x2), down(item.y2)]
    if (item.cx !== undefined && item.cy !== undefined) [item.cx, item.cy] = [across(item.cx), down(item.cy)]
    if (item.pts) item.pts = item.pts.map(move)
  } else if (item.x !== undefined && item.y !== undefined) {
    ;[item.x, item.y] = [across(item.x), down(item.y)]
    if (item.t === 'zone') [item.w, item.h] = [item.w * scale, item.h * scale]
  }
}
