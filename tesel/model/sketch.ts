import { type Markup, svg } from '../../common/markup.ts'
import { resolveColor } from './item-colours.ts'
import { circlePathD, path, polylinePathD } from './path-data.ts'
import { pointDistance, round2 } from './points.ts'
import { decodePoints, rectCorners, trimPolylineEnd } from './polyline.ts'
import { BOARD_FONT } from './shapes.ts'
import type { Point, Sketch, SketchStroke, Theme } from './types.ts'
import { direction, shifted } from './vector.ts'

/** The free-hand layer: strokes over the field, painted above the items. */

/** By thickness 1, 2, 3, in view units: stroke widths, the eraser's radius (`goma`), letter sizes. */
export const SKETCH_WIDTHS = {
  pen: [0.12, 0.25, 0.45],
  mk: [0.4, 0.8, 1.4],
  goma: [0.3, 0.7, 1.4],
  tx: [1, 1.6, 2.4],
} as const

/** From this many strokes on the editor warns that the sketch may slow the board down. */
export const SKETCH_STROKE_LIMIT = 1500

export function hasSketch(sketch: Sketch | undefined): sketch is Sketch {
  return !!sketch?.s.length
}

/** The whole layer, filled areas below everything else; empty without strokes. */
export function renderSketchSvg(sketch: Sketch | undefined, theme: Theme, u: number): Markup {
  if (!hasSketch(sketch)) return svg``
  const strokes = (filled: boolean) =>
    sketch.s.filter(({ t }) => (t === 'fl') === filled).map(stroke => renderStrokeSvg(stroke, theme, u))
  return svg`<g pointer-events="none">${strokes(true)}${strokes(false)}</g>`
}

/** One stroke; empty when it has too few points to show. */
export function renderStrokeSvg(stroke: SketchStroke, theme: Theme, u: number): Markup {
  const colour = resolveColor(stroke.c, theme)
  if (stroke.t === 'tx') return lettering(stroke, colour, theme, u)
  if (stroke.t === 'fl')
    return svg`${stroke.d && svg`<path data-sk="${stroke.id}" d="${stroke.d}" fill="${colour}" fill-opacity="${stroke.o ?? 0.45}" fill-rule="evenodd"/>`}`

  const points = decodePoints(stroke.p)
  const way = shapePathD(stroke, points)
  if (!way) return svg``
  const width = sketchStrokeWidth(stroke, u)
  // An arrow's shaft ends inside its head: its round end would blunt the tip.
  const d = stroke.h ? strokePathD(trimPolylineEnd(points, 2 * width)) : way
  const opacity = stroke.t === 'mk' && svg` stroke-opacity="${stroke.o ?? 0.4}"`
  const head = stroke.h && sketchArrowHeadSvg(points, colour, width)
  return svg`<path data-sk="${stroke.id}" d="${d}" fill="none" stroke="${colour}" stroke-width="${round2(width)}" stroke-linecap="round" stroke-linejoin="round"${opacity}/>${head}`
}

export function sketchStrokeWidth({ t, w = 2 }: Pick<SketchStroke, 't' | 'w'>, u: number): number {
  return SKETCH_WIDTHS[t === 'mk' ? 'mk' : 'pen'][w - 1]! * u
}

/** A smooth path: each inner point pulls the curve that runs between the midpoints around it. */
export function strokePathD(points: readonly Point[]): string {
  const [first, last] = [points[0], points.at(-1)]
  if (!first || !last) return ''
  let d = path`M${first.x} ${first.y}`
  for (let i = 1; i < points.length - 1; i++) {
    const [p, next] = [points[i]!, points[i + 1]!]
    d += path`Q${p.x} ${p.y} ${(p.x + next.x) / 2} ${(p.y + next.y) / 2}`
  }
  return d + path`L${last.x} ${last.y}`
}

function sketchArrowHeadSvg(points: readonly Point[], colour: string, width: number): Markup {
  const tip = points.at(-1)
  if (!tip || points.length < 2) return svg``
  // Hands tremble where they stop, so the head takes its direction from a point further back.
  const back = points.findLast(p => pointDistance(p, tip) > 2 * width) ?? points[0]!
  const d = `${polylinePathD(arrowHeadTriangle(back, tip, 4 * width))}Z`
  return svg`<path d="${d}" fill="${colour}" stroke="${colour}" stroke-width="${round2(0.3 * width)}" stroke-linejoin="round"/>`
}

/** The tip and the two corners of the base. */
function arrowHeadTriangle(from: Point, to: Point, size: number): Point[] {
  const along = direction(from, to)
  return [to, shifted(to, along, -size, 0.4 * size), shifted(to, along, -size, -0.4 * size)]
}

function shapePathD({ t, r }: SketchStroke, points: readonly Point[]): string {
  if (r) return polylinePathD(points)
  if (t === 'pen' || t === 'mk') return strokePathD(points)
  const [a, b] = [points[0], points[1]]
  if (!a || !b) return ''
  if (t === 're') return `${polylinePathD(rectCorners(a, b).slice(0, 4))}Z`
  if (t === 'ci') return circlePathD(a.x, a.y, pointDistance(a, b))
  return polylinePathD([a, b])
}

function lettering(
  { id, x = 0, y = 0, s, w = 2 }: SketchStroke,
  colour: string,
  theme: Theme,
  u: number,
): Markup {
  const size = SKETCH_WIDTHS.tx[w - 1]! * u
  const outline = theme.light ? '#fff' : 'rgba(0,0,0,.5)'
  return svg`<text data-sk="${id}" x="${round2(x)}" y="${round2(y + 0.35 * size)}" text-anchor="middle" font-size="${round2(size)}" font-family="${BOARD_FONT}" font-weight="700" fill="${colour}" stroke="${outline}" stroke-width="${round2(0.16 * size)}" stroke-linejoin="round" paint-order="stroke">${s}</text>`
}
