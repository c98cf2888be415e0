import { pointDistance } from '../../model/points.ts'
import { circlePoints, decodePoints, encodePoints, rectCorners, splitByEraser } from '../../model/polyline.ts'
import { makeId } from '../../model/records.ts'
import { SKETCH_WIDTHS } from '../../model/sketch.ts'
import type { Point, SketchStroke } from '../../model/types.ts'

/**
 * The strokes after a touch of the eraser. It cuts the lines that it touches, and deletes texts and filled areas as a whole.
 * Returns the same list if it touched nothing. `u` is the view's unit of size.
 */
export function eraseStrokes(
  strokes: SketchStroke[],
  centre: Point,
  radius: number,
  u: number,
): SketchStroke[] {
  let touched = false
  const left = strokes.flatMap(stroke => {
    const rest = eraseStroke(stroke, centre, radius, u)
    touched ||= rest !== stroke
    return rest
  })
  return touched ? left : strokes
}

/** Size of a sketched text's letters. */
export function sketchTextSize({ w = 2 }: Pick<SketchStroke, 'w'>, u: number): number {
  return SKETCH_WIDTHS.tx[w - 1]! * u
}

function eraseStroke(
  stroke: SketchStroke,
  centre: Point,
  radius: number,
  u: number,
): SketchStroke | SketchStroke[] {
  if (stroke.t === 'tx') {
    const reach = radius + sketchTextSize(stroke, u) / 2
    return pointDistance({ x: stroke.x ?? 0, y: stroke.y ?? 0 }, centre) <= reach ? [] : stroke
  }
  if (stroke.t === 'fl') return isInsideFill(stroke, centre) ? [] : stroke

  const points = isNear(stroke, centre, radius) ? cuttablePath(stroke) : []
  if (!points.length) return stroke
  const runs = splitByEraser(points, centre, radius)
  const tip = points.at(-1)!
  const [run] = runs
  const isWhole = run?.length === points.length && isSame(run[0], points[0]) && isSame(run.at(-1), tip)
  // The eraser came near the stroke, but didn't touch it.
  if (isWhole) return stroke

  return runs.map((run, i): SketchStroke => {
    const { c, w, o, h } = stroke
    const keepsHead = h && i === runs.length - 1 && isSame(run.at(-1), tip)
    return {
      id: makeId(),
      t: stroke.t === 'mk' ? 'mk' : 'pen',
      c,
      ...(w && { w }),
      ...(o !== undefined && { o }),
      ...(keepsHead && { h }),
      ...((stroke.t === 're' || stroke.r) && { r: 1 as const }),
      p: encodePoints(run),
    }
  })
}

/** The box around a stroke's path: left, top, right, bottom. Strokes never change, so each is measured once. */
const boxes = new WeakMap<SketchStroke, readonly [number, number, number, number]>()

function isNear(stroke: SketchStroke, { x, y }: Point, radius: number): boolean {
  let box = boxes.get(stroke)
  if (!box) {
    box = boxAround(stroke)
    boxes.set(stroke, box)
  }
  const [left, top, right, bottom] = box
  return x + radius >= left && x - radius <= right && y + radius >= top && y - radius <= bottom
}

function boxAround({ t, p = [] }: SketchStroke): readonly [number, number, number, number] {
  // A circle is stored by its centre and a point of its rim.
  const reach = t === 'ci' ? Math.hypot(p[2]! - p[0]!, p[3]! - p[1]!) : 0
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let i = 0; i < (reach ? 2 : p.length - 1); i += 2) {
    left = Math.min(left, p[i]! - reach)
    right = Math.max(right, p[i]! + reach)
    top = Math.min(top, p[i + 1]! - reach)
    bottom = Math.max(bottom, p[i + 1]! + reach)
  }
  return [left, top, right, bottom]
}

function cuttablePath({ t, p }: SketchStroke): Point[] {
  const points = decodePoints(p)
  if (t === 'pen' || t === 'mk') return points
  const [a, b] = points
  if (!a || !b) return []
  if (t === 're') return rectCorners(a, b)
  return t === 'ci' ? circlePoints(a, b, 64) : [a, b]
}

const fills = new WeakMap<SketchStroke, Path2D>()
let pen: CanvasRenderingContext2D | null | undefined

function isInsideFill(stroke: SketchStroke, { x, y }: Point): boolean {
  let area = fills.get(stroke)
  if (!area) {
    area = new Path2D(stroke.d)
    fills.set(stroke, area)
  }
  pen ??= document.createElement('canvas').getContext('2d')
  return pen?.isPointInPath(area, x, y, 'evenodd') ?? false
}

function isSame(a: Point | undefined, b: Point | undefined): boolean {
  return !!a && !!b && pointDistance(a, b) < 1e-6
}
