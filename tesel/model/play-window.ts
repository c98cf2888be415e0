import { anchorPoints, isAnchorable } from './anchors.ts'
import { fieldView } from './context.ts'
import { boundsOf, itemPoints } from './fit.ts'
import { buildLinePath } from './lines.ts'
import type { Box } from './materials.ts'
import { circlePoints, decodePoints } from './polyline.ts'
import type { BoardItem, Point, Sketch, SketchStroke } from './types.ts'

/**
 * The part of a view that holds the play, with some room around: never less than two fifths of the view,
 * and of its shape. An empty board shows all of it.
 */
export function playWindow(view: string, items: readonly BoardItem[], sketch?: Sketch): Box {
  const { vb, u } = fieldView(view)
  const points = [...items.flatMap(item => outline(item, u)), ...(sketch?.s ?? []).flatMap(strokePoints)]
  const play = boundsOf(points)
  if (!play) return vb
  const [x, y, w, h] = vb
  const room = 6 * u
  const share = Math.max((play.right - play.left + room) / w, (play.bottom - play.top + room) / h, 0.4)
  const [width, height] = [w, h].map(size => size * Math.min(1, share)) as [number, number]
  const held = (middle: number, size: number, from: number, length: number) =>
    Math.min(from + length - size, Math.max(from, middle - size / 2))
  return [
    held((play.left + play.right) / 2, width, x, w),
    held((play.top + play.bottom) / 2, height, y, h),
    width,
    height,
  ]
}

function outline(item: BoardItem, u: number): Point[] {
  if (isAnchorable(item)) return anchorPoints(item)
  if (item.t === 'line') return buildLinePath(item, u).pts
  if (item.t !== 'text') return itemPoints(item)
  const half = 0.28 * [...item.text].length * u * (item.s || 1)
  return [-half, half].map(aside => ({ x: item.x + aside, y: item.y }))
}

function strokePoints({ t, p, d, x, y }: SketchStroke): Point[] {
  if (t === 'tx') return [{ x: x ?? 0, y: y ?? 0 }]
  if (t === 'fl') return decodePoints(d?.match(/-?[\d.]+/g)?.map(Number))
  const points = decodePoints(p)
  return t === 'ci' && points[1] ? circlePoints(points[0]!, points[1], 8) : points
}
