import { clamp } from '../../../common/clamp.ts'
import { anchorPoints } from '../../model/anchors.ts'
import { boardContext, fieldView } from '../../model/context.ts'
import { type Area, type Bounds, boundsOf, corners, fitItemsToView, itemPoints } from '../../model/fit.ts'
import type { BoardItem, Point } from '../../model/types.ts'
import { shiftPoints } from './item-points.ts'

/**
 * The stage may show more than the view, but saved pictures and phones don't. Items that are placed, drawn, copied or
 * dragged outside the view are brought back into it, or nobody would see them again.
 */

/** How far inside the view's edge these items are put, in the view's units. */
const MARGIN = 1.2

/** Returns `p`, or a point just inside the view's edge if `p` lies outside. */
export function withinReach(p: Point): Point {
  const { left, right, top, bottom } = view()
  const margin = MARGIN * unit()
  const inside = (at: number, from: number, to: number) =>
    at < from || at > to ? clamp(at, from + margin, to - margin) : at
  return { x: inside(p.x, left, right), y: inside(p.y, top, bottom) }
}

/** Brings back items that lie outside the view. All move together, to keep their distances if possible. */
export function bringWithinReach(items: readonly BoardItem[]): void {
  const lost = boundsOf(items.filter(isLost).flatMap(outline))
  if (!lost) return
  const { left, right, top, bottom } = view()
  const margin = MARGIN * unit()
  const way = {
    x: Math.max(0, left + margin - lost.left) + Math.min(0, right - margin - lost.right),
    y: Math.max(0, top + margin - lost.top) + Math.min(0, bottom - margin - lost.bottom),
  }
  for (const item of items) shiftPoints(item, item, way)
  if (items.some(isLost)) fitItemsToView(items, boardContext.board!.view)
}

/** Whether the points' area lies outside the view, or reaches into it by less than `sliver` metres. */
export function areBeyond(points: readonly Point[], sliver = 0): boolean {
  const area = boundsOf(points)
  if (!area) return false
  const { left, right, top, bottom } = view()
  return (
    area.right < left + sliver ||
    area.left > right - sliver ||
    area.bottom < top + sliver ||
    area.top > bottom - sliver
  )
}

/** A zone also counts as lost if only a sliver of it is in the view: a finger couldn't grab that. */
function isLost(item: BoardItem): boolean {
  return areBeyond(outline(item), item.t === 'zone' ? unit() : 0)
}

/** The points that tell whether an item is in the view. A shot cone has none: it lies where its people are. */
function outline(item: BoardItem): Point[] {
  if (item.t === 'cone') return []
  if (item.t === 'zone') return anchorPoints(item)
  return item.t === 'meas' && !item.z ? corners(item as Area) : itemPoints(item)
}

function view(): Bounds {
  const [left, top, width, height] = fieldView(boardContext.board?.view).vb
  return { left, top, right: left + width, bottom: top + height }
}

function unit(): number {
  return fieldView(boardContext.board?.view).u
}
