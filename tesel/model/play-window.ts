import { anchorPoints, isAnchorable } from './anchors.ts'
import { fieldView } from './context.ts'
import { boundsOf, itemPoints } from './fit.ts'
import type { LegendPosition } from './legend.ts'
import { buildLinePath } from './lines.ts'
import type { Box } from './materials.ts'
import { circlePoints, decodePoints } from './polyline.ts'
import type { BoardItem, Point, Sketch, SketchStroke } from './types.ts'

/** The corner of a picture that its legend covers. Both sizes are shares of the picture's width. */
interface Covered {
  corner: Exclude<LegendPosition, 'below'>
  size: readonly [width: number, height: number]
}

/**
 * The part of a view that holds the play, with some room around. It has the view's proportions and at least two fifths
 * of its width. Where possible, the legend covers none of the play. An empty board shows the whole view.
 */
export function playWindow(
  view: string,
  items: readonly BoardItem[],
  sketch?: Sketch,
  legend?: Covered,
): Box {
  const { vb, u } = fieldView(view)
  const points = [...items.flatMap(item => outline(item, u)), ...(sketch?.s ?? []).flatMap(strokePoints)]
  const play = boundsOf(points)
  if (!play) return vb
  const [x, y, w, h] = vb
  const room = 3 * u
  const [wide, high] = [play.right - play.left + 2 * room, play.bottom - play.top + 2 * room]
  const leastShare = Math.min(1, Math.max(wide / w, high / h, 0.4))

  /**
   * `share` is the window's width compared to the view's. `slide` goes from 0, the play in the middle, to 1, the play as
   * far from the legend as its room allows.
   */
  function windowOf(share: number, slide: number): Box {
    const [width, height] = [w * share, h * share]
    const across = (legend?.corner.endsWith('l') ? -slide : slide) * Math.max(0, width - wide)
    const down = (legend?.corner.startsWith('t') ? -slide : slide) * Math.max(0, height - high)
    const left = (play!.left + play!.right + across - width) / 2
    const top = (play!.top + play!.bottom + down - height) / 2
    return [
      Math.min(x + w - width, Math.max(x, left)),
      Math.min(y + h - height, Math.max(y, top)),
      width,
      height,
    ]
  }

  if (!legend) return windowOf(leastShare, 0)
  // The smallest window in which the legend covers nothing, with the play as near to the middle as possible.
  for (let step = 0; step <= STEPS; step++)
    for (const slide of [0, 0.25, 0.5, 0.75, 1]) {
      const box = windowOf(leastShare + ((1 - leastShare) * step) / STEPS, slide)
      if (!points.some(point => isCovered(point, box, legend, u))) return box
    }
  return windowOf(leastShare, 0)
}

/** How many sizes are tried between the closest window and the whole view. */
const STEPS = 12

function isCovered(point: Point, [x, y, w, h]: Box, { corner, size }: Covered, clearance: number): boolean {
  const across = corner.endsWith('l') ? point.x - x : x + w - point.x
  const down = corner.startsWith('t') ? point.y - y : y + h - point.y
  return across < size[0] * w + clearance && down < size[1] * w + clearance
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
