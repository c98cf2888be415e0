import { clamp } from '../../../common/clamp.ts'
import { lerpPoint } from '../../model/points.ts'
import { circlePoints, decodePoints, quadSamples, rectCorners } from '../../model/polyline.ts'
import { sketchStrokeWidth } from '../../model/sketch.ts'
import type { Point, SketchStroke } from '../../model/types.ts'

/** A sketch's strokes, drawn into a grid of cells in which enclosed areas can be found. */
interface InkSheet {
  /** The cells, row by row: 0 = blank, else half the width of the line drawn there, in cells. */
  ink: Uint8Array
  columns: number
  rows: number
  /** Cells per metre, and where the sheet begins. */
  scale: number
  left: number
  top: number
}

const CELLS_PER_METRE = 12
/** In one row or column. A larger sketch gets larger cells instead. */
const MOST_CELLS = 1000
/** Blank cells around everything: an area that reaches them is open. */
const MARGIN = 2

export function inkSheet(strokes: readonly SketchStroke[], u: number): InkSheet {
  const lines = strokes.flatMap(stroke => {
    const points = paintedPath(stroke)
    // Drawn 1.5 times as wide as on the board, so that gaps up to half a stroke's width are closed.
    return points.length ? [{ points, reach: 0.75 * sketchStrokeWidth(stroke, u) }] : []
  })
  const box = { x1: Infinity, y1: Infinity, x2: -Infinity, y2: -Infinity }
  for (const { points, reach } of lines)
    for (const { x, y } of points) {
      box.x1 = Math.min(box.x1, x - reach)
      box.y1 = Math.min(box.y1, y - reach)
      box.x2 = Math.max(box.x2, x + reach)
      box.y2 = Math.max(box.y2, y + reach)
    }
  const size = Math.max(box.x2 - box.x1, box.y2 - box.y1)
  const scale = Math.min(CELLS_PER_METRE, MOST_CELLS / size)
  const sheet = {
    scale,
    left: box.x1 - MARGIN / scale,
    top: box.y1 - MARGIN / scale,
    columns: lines.length && Math.ceil((box.x2 - box.x1) * scale) + 2 * MARGIN,
    rows: lines.length && Math.ceil((box.y2 - box.y1) * scale) + 2 * MARGIN,
  }
  const ink = new Uint8Array(sheet.columns * sheet.rows)
  for (const { points, reach } of lines) draw({ ...sheet, ink }, points, reach)
  return { ...sheet, ink }
}

/** The path of a stroke that can bound an area. It is empty for letters and filled areas, which can't. */
function paintedPath({ t, p, r }: SketchStroke): Point[] {
  if (t === 'tx' || t === 'fl') return []
  const points = decodePoints(p)
  if (r) return points
  if (t === 'pen' || t === 'mk') return curveThrough(points)
  const [a, b] = points
  if (!a || !b) return []
  if (t === 're') return rectCorners(a, b)
  return t === 'ci' ? circlePoints(a, b, 96) : [a, b]
}

/** Pen lines are painted as curves between the middles of their segments. */
function curveThrough(points: readonly Point[]): Point[] {
  const curve = points.slice(0, 1)
  for (let i = 1; i < points.length - 1; i++) {
    const middle = lerpPoint(points[i]!, points[i + 1]!, 0.5)
    curve.push(...quadSamples(curve.at(-1)!, points[i]!, middle, 2).slice(1))
  }
  return points.length > 1 ? [...curve, points.at(-1)!] : curve
}

/** Marks all cells that are no further than `reach` metres from a path. */
function draw({ ink, columns, scale, left, top }: InkSheet, points: readonly Point[], reach: number): void {
  // Thinner lines would let the flood through between two cells that touch at a corner.
  const radius = Math.max(0.75, reach * scale)
  const depth = Math.ceil(radius)
  for (let i = Math.min(1, points.length - 1); i < points.length; i++) {
    const [a, b] = [points[i - 1] ?? points[i]!, points[i]!]
    const [ax, ay] = [(a.x - left) * scale - 0.5, (a.y - top) * scale - 0.5]
    const [dx, dy] = [(b.x - a.x) * scale, (b.y - a.y) * scale]
    const squaredLength = dx * dx + dy * dy || 1
    const [firstColumn, lastColumn] = [ax + Math.min(0, dx) - radius, ax + Math.max(0, dx) + radius]
    const [firstRow, lastRow] = [ay + Math.min(0, dy) - radius, ay + Math.max(0, dy) + radius]
    for (let row = Math.ceil(firstRow); row <= lastRow; row++)
      for (let column = Math.ceil(firstColumn); column <= lastColumn; column++) {
        const [x, y] = [column - ax, row - ay]
        const t = clamp((x * dx + y * dy) / squaredLength, 0, 1)
        const cell = row * columns + column
        if ((x - t * dx) ** 2 + (y - t * dy) ** 2 <= radius * radius && ink[cell]! < depth) ink[cell] = depth
      }
  }
}
