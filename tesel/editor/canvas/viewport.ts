import { clamp } from '../../../common/clamp.ts'
import { boardContext, fieldView } from '../../model/context.ts'
import type { Bounds } from '../../model/fit.ts'
import { round2 } from '../../model/points.ts'
import { session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'

/**
 * The window through which the stage shows the field: the view box of its SVG. Items are drawn in metres and the browser
 * converts them to pixels, so they needn't be painted again when the window changes.
 */

const MAX_ZOOM = 5

/** The field's point under a pointer. */
export function toFieldPoint({ clientX, clientY }: { clientX: number; clientY: number }): Point {
  const matrix = screenMatrix()
  if (!matrix) return { x: 0, y: 0 }
  const { x, y } = new DOMPoint(clientX, clientY).matrixTransform(matrix.inverse())
  return { x, y }
}

/** Where a point of the field is seen, in the page's pixels. */
export function toScreenPoint({ x, y }: Point): Point | null {
  const matrix = screenMatrix()
  return matrix && new DOMPoint(x, y).matrixTransform(matrix)
}

/** What the stage shows, in metres. It is more than the board's view if the window has other proportions. */
export function stageArea(): Bounds {
  const box = canvas()?.getBoundingClientRect() ?? new DOMRect()
  const { x: left, y: top } = toFieldPoint({ clientX: box.left, clientY: box.top })
  const { x: right, y: bottom } = toFieldPoint({ clientX: box.right, clientY: box.bottom })
  return { left, top, right, bottom }
}

export function pixelsPerMetre(): number {
  return screenMatrix()?.a || 10
}

/** Shows the part of the field that `session.zoom` describes. */
export function applyViewBox(): void {
  const { zoom } = session
  // These are the session's first values. No view has its middle there, so they are replaced.
  if (zoom.k === 1 && zoom.cx === 0 && zoom.cy === 0) resetZoom()
  clampZoom()
  const [, , w, h] = fieldView(boardContext.board?.view).vb
  const [width, height] = [w / zoom.k, h / zoom.k]
  const stage = canvas()
  stage?.setAttribute(
    'viewBox',
    [zoom.cx - width / 2, zoom.cy - height / 2, width, height].map(round2).join(' '),
  )
  // The length of a pixel in metres, for what keeps its size on the screen without being painted again.
  stage?.style.setProperty('--px', (1 / pixelsPerMetre()).toFixed(5))
}

/** Sets the zoom back to the whole view; `applyViewBox` then shows it. */
export function resetZoom(): void {
  const [x, y, w, h] = fieldView(boardContext.board?.view).vb
  session.zoom = { k: 1, cx: x + w / 2, cy: y + h / 2 }
}

/** Limits the magnification to between one and five, and keeps the window inside the view. */
function clampZoom(): void {
  const { zoom } = session
  const [x, y, w, h] = fieldView(boardContext.board?.view).vb
  zoom.k = clamp(zoom.k, 1, MAX_ZOOM)
  const [a, b] = [w / (2 * zoom.k), h / (2 * zoom.k)]
  zoom.cx = clamp(zoom.cx, x + a, x + w - a)
  zoom.cy = clamp(zoom.cy, y + b, y + h - b)
}

/** Converts metres on the field to the page's pixels; null while the stage is not laid out. */
export function screenMatrix(): DOMMatrix | null {
  return canvas()?.getScreenCTM() ?? null
}

function canvas(): SVGSVGElement | null {
  return document.getElementById('svg') as SVGSVGElement | null
}
