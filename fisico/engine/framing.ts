import { trailPoses } from './annotations-svg.ts'
import { rOf, V } from './catalogue.ts'
import { val } from './equipment.ts'
import { itemPos } from './holds.ts'
import { arrowMid } from './scene-svg.ts'
import type { FigureSheet } from './sheet.ts'
import { FLOOR, type Pose, points } from './skeleton.ts'

export type Bounds = [x: number, y: number, width: number, height: number]

/** The room that a pose takes together with the sheet's equipment, arrows, texts and trails. */
export function bbox(sheet: FigureSheet, pose: Pose): Bounds {
  let [x0, y0, x1, y1] = [Infinity, Infinity, -Infinity, -Infinity]
  const grow = (x: number, y: number, radius: number) => {
    x0 = Math.min(x0, x - radius)
    y0 = Math.min(y0, y - radius)
    x1 = Math.max(x1, x + radius)
    y1 = Math.max(y1, y + radius)
  }
  for (const [joint, [x, y]] of points(pose)) grow(x, y, joint === 'cabeza' ? 17 : 12)
  for (const item of sheet.items) {
    const [x, y] = itemPos(item, pose)
    const [size, flip] = [item.s ?? 1, item.fx ?? 1]
    const fit = val(V(item.t, sheet.vista).fit, item)
    if (fit) {
      grow(x + flip * size * fit[0], y + size * fit[1], 4)
      grow(x + flip * size * fit[2], y + size * fit[3], 4)
    } else grow(x, y, rOf(item, sheet.vista) * size + 4)
  }
  for (const arrow of sheet.arrows) {
    grow(arrow.x1, arrow.y1, 8)
    grow(arrow.x2, arrow.y2, 8)
    grow(...arrowMid(arrow), 8)
  }
  for (const { x, y, s } of sheet.texts) grow(x, y, Math.max(26, 10 + 5 * s.length))
  for (const on of sheet.trails.length ? trailPoses(sheet) : [])
    for (const joint of sheet.trails) if (on[joint]) grow(...on[joint], 8)
  return [x0 - 10, y0 - 10, x1 - x0 + 20, y1 - y0 + 20].map(Math.round) as Bounds
}

export function union(a: Bounds, b: Bounds): Bounds {
  const [x, y] = [Math.min(a[0], b[0]), Math.min(a[1], b[1])]
  return [x, y, Math.max(a[0] + a[2], b[0] + b[2]) - x, Math.max(a[1] + a[3], b[1] + b[3]) - y]
}

/** The stage shows at least this width and height. `AROUND` is the margin on each side of what it frames. */
const SMALLEST = 220
const AROUND = 22

/**
 * What a stage of this `aspect` (width to height) shows: both poses and the floor, zoomed by `zf`, moved by `ox` and `oy`.
 * Tools cover the share `covered` of its width, on the right. If they would hide a part of the figure, everything is framed
 * to their left.
 */
export function frameView(
  sheet: FigureSheet,
  aspect: number,
  { zf, ox, oy, covered }: { zf: number; ox: number; oy: number; covered: number },
): { x: number; y: number; w: number; h: number } {
  const { ini, fin } = sheet.frames
  const [x, y, width, height] = fin ? union(bbox(sheet, ini), bbox(sheet, fin)) : bbox(sheet, ini)
  const bottom = Math.max(y + height, FLOOR + 14)
  const bw = Math.max(width + 2 * AROUND, SMALLEST)
  const bh = Math.max(bottom - y + 2 * AROUND, SMALLEST)
  const hidden = width / 2 > Math.max(bw, bh * aspect) * (0.5 - covered) ? covered : 0
  const w = Math.max(bw / (1 - hidden), bh * aspect) / zf
  const h = w / aspect
  return { x: x + width / 2 + ox - (w * (1 - hidden)) / 2, y: (y + bottom) / 2 + oy - h / 2, w, h }
}
