import { boardContext, fieldView } from './context.ts'
import { lerpPoint, pointDistance } from './points.ts'
import { nearestOnSegment } from './polyline.ts'
import { resolveConePoints } from './shot-cones.ts'
import type { BoardItem, Point } from './types.ts'

/** Where things that are placed or moved come to rest. How near they must come is measured in screen pixels. */

/** Each coordinate on the nearest line of the board's grid, if that is close. */
export function snapToGrid({ x, y }: Point): Point {
  const grid = boardContext.board?.grid
  if (!grid) return { x, y }
  const reach = Math.min(0.45 * grid, pixelsToMetres(16))
  const snapped = (value: number) => {
    const line = Math.round(value / grid) * grid
    return Math.abs(line - value) < reach ? line : value
  }
  return { x: snapped(x), y: snapped(y) }
}

/** The nearest multiple of 15 degrees, if that is close. */
export function snapAngle(degrees: number): number {
  const even = Math.round(degrees / 15) * 15
  return Math.abs(even - degrees) < 5 ? even : degrees
}

/** The lines that divide a view's field into halves and quarters. */
interface ViewGuides {
  vertical: readonly [number, number]
  horizontal: readonly [number, number]
  halfway: number
}

function viewGuides(view: string | undefined): ViewGuides {
  const [x, y, w, h] = fieldView(view).vb
  const top = view === 'libre' ? y : 0
  const depth = y + h - top
  return {
    vertical: [x + w / 4, x + (3 * w) / 4],
    horizontal: [top + depth / 4, top + (3 * depth) / 4],
    halfway: top + depth / 2,
  }
}

export interface Snapped extends Point {
  /** In line with another item, the centre line or the halfway depth. */
  ax: boolean
  ay: boolean
  /** On a quarter line. */
  qx: boolean
  qy: boolean
}

/**
 * Where a moved item comes to rest: in line with another item, except those in `skip`, or with the goal's centre line; with
 * `guides`, also on the lines of `viewGuides`; else on the grid, unless `noGrid`.
 */
export function snapToGuides(
  x: number,
  y: number,
  skip: readonly string[],
  guides: boolean,
  noGrid = false,
): Snapped {
  const reach = pixelsToMetres(8)
  const { board } = boardContext
  const others = (board?.items ?? []).filter(
    (item): item is BoardItem & Point =>
      item.t !== 'line' && item.t !== 'cone' && item.x !== undefined && !skip.includes(item.id),
  )
  const { vertical, horizontal, halfway } = viewGuides(board?.view)
  const grid = noGrid ? { x, y } : snapToGrid({ x, y })

  const across = onAxis(x, [...others.map(item => item.x), 0], guides ? vertical : [], grid.x, reach)
  const down = onAxis(
    y,
    [...others.map(item => item.y), ...(guides ? [halfway] : [])],
    guides ? horizontal : [],
    grid.y,
    reach,
  )
  // The grid, too, may have brought the item in line with something.
  const ax = across.aligned || across.at === 0 || others.some(item => same(item.x, across.at))
  const ay = down.aligned || others.some(item => same(item.y, down.at))
  return { x: across.at, y: down.at, ax, ay, qx: !ax && across.quarter, qy: !ay && down.quarter }
}

/**
 * The nearest point on a shot cone's bisector, where goalkeepers stand, if one is close to `p`. Cones that have
 * the item itself as a corner don't count.
 */
export function snapToConeBisector(item: BoardItem, p: Point): (Point & { S: Point; M: Point }) | null {
  let nearest: (Point & { S: Point; M: Point }) | null = null
  let best = pixelsToMetres(14)
  for (const cone of boardContext.board?.items ?? []) {
    if (cone.t !== 'cone' || cone.bis === false) continue
    if ([cone.a, cone.b, cone.s].some(({ id }) => id === item.id)) continue
    const [a, b, S] = resolveConePoints(cone)
    const M = lerpPoint(a, b, 0.5)
    if (pointDistance(S, M) < 1e-3) continue
    const at = nearestOnSegment(p, S, M)
    const distance = pointDistance(p, at)
    if (distance < best) [nearest, best] = [{ ...at, S, M }, distance]
  }
  return nearest
}

function pixelsToMetres(count: number): number {
  return count / boardContext.ppu()
}

function same(a: number, b: number): boolean {
  return Math.abs(a - b) < 1e-6
}

/** One coordinate: on the nearest of the lines to align with, else on a quarter line, else where the grid has it. */
function onAxis(
  value: number,
  lines: readonly number[],
  quarters: readonly number[],
  grid: number,
  reach: number,
) {
  let [nearest, best] = [undefined as number | undefined, reach]
  for (const line of lines) {
    const distance = Math.abs(line - value)
    if (distance < best) [nearest, best] = [line, distance]
  }
  if (nearest !== undefined) return { at: nearest, aligned: true, quarter: false }
  const quarter = quarters.find(line => Math.abs(line - value) < reach)
  return { at: quarter ?? grid, aligned: false, quarter: quarter !== undefined }
}
