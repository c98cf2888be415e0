import { circlePoints, decodePoints, encodePoints, rectCorners, splitByEraser } from '../model/polyline.ts'
import { SKETCH_WIDTHS } from '../model/sketch.ts'
import type { Point, SketchStroke } from '../model/types.ts'
import { makeId, pointDistance } from '../model/util.ts'

/**
 * The strokes after a touch of the eraser: what it runs over is cut, texts and filled areas go whole.
 * The very same list when it touched nothing. `u` is the view's unit.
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

  const { points, x1, y1, x2, y2 } = outlineOf(stroke)
  const near =
    centre.x + radius >= x1 && centre.x - radius <= x2 && centre.y + radius >= y1 && centre.y - radius <= y2
  if (!near) return stroke
  const runs = splitByEraser(points, centre, radius)
  const tip = points.at(-1)!
  const [run] = runs
  const whole = run?.length === points.length && isSame(run[0], points[0]) && isSame(run.at(-1), tip)
  if (whole) return stroke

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
      p: encodePoints(run),
    }
  })
}

interface Outline {
  points: Point[]
  x1: number
  y1: number
  x2: number
  y2: number
}

/** The path that the eraser cuts, with the box around it. Strokes never change, so each is worked out once. */
const outlines = new WeakMap<SketchStroke, Outline>()

function outlineOf(stroke: SketchStroke): Outline {
  let outline = outlines.get(stroke)
  if (!outline) {
    const points = cuttablePath(stroke)
    const [xs, ys] = [points.map(p => p.x), points.map(p => p.y)]
    // An empty path gives a box that is near nothing.
    outline = { points, x1: Math.min(...xs), y1: Math.min(...ys), x2: Math.max(...xs), y2: Math.max(...ys) }
    outlines.set(stroke, outline)
  }
  return outline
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
