import { fixed, type Markup, svg } from '../../common/markup.ts'
import { round2 } from './points.ts'

/**
 * Drawings that are needed both as SVG and on a canvas are lists of shapes, painted in list order.
 * Sizes are in the caller's units: metres on a board.
 */
export type Shape = (FilledPath | StrokedPath | Lettering) & {
  /** Shown moved by (x, y) and scaled by s. */
  tf?: { x: number; y: number; s: number }
}

interface FilledPath {
  d: string
  fill: string
  /** Width of the outline in the same colour, which rounds the tips; absent = .05. */
  w?: number
}

interface StrokedPath {
  d: string
  stroke: string
  w: number
  /** Dash pattern: numbers separated by blanks. */
  dash?: string
}

interface Lettering {
  txt: string
  /** Centre of the text. */
  x: number
  y: number
  fs: number
  color: string
  /** Outline behind the letters and its width. */
  halo?: string
  hw?: number
  /** Absent = 800. */
  fw?: number
}

/** The family of every text painted on a board. */
export const BOARD_FONT = 'Barlow,Arial,sans-serif'

export function shapesToSvg(shapes: readonly Shape[]): Markup {
  return svg`${shapes.map(shapeToSvg)}`
}

export function shapesToCanvas(pen: CanvasRenderingContext2D, shapes: readonly Shape[]): void {
  for (const shape of shapes) {
    pen.save()
    if (shape.tf) {
      pen.translate(shape.tf.x, shape.tf.y)
      pen.scale(shape.tf.s, shape.tf.s)
    }
    paintShape(pen, shape)
    pen.restore()
  }
}

function shapeToSvg(shape: Shape): Markup {
  const { tf } = shape
  if (!tf) return plainShape(shape)
  return svg`<g transform="translate(${round2(tf.x)} ${round2(tf.y)}) scale(${fixed(tf.s, 4)})">${plainShape(shape)}</g>`
}

function plainShape(shape: Shape): Markup {
  if ('txt' in shape) {
    const { txt, x, y, fs, color, halo, hw, fw = 800 } = shape
    const outline =
      halo &&
      svg` stroke="${halo}" stroke-width="${round2(hw ?? 0)}" stroke-linejoin="round" paint-order="stroke"`
    return svg`<text x="${round2(x)}" y="${round2(y + baseline(fs))}" text-anchor="middle" font-size="${round2(fs)}" font-family="${BOARD_FONT}" font-weight="${fw}" fill="${color}"${outline}>${txt}</text>`
  }
  if ('fill' in shape) {
    const { d, fill, w = 0.05 } = shape
    return svg`<path d="${d}" fill="${fill}" stroke="${fill}" stroke-width="${round2(w)}" stroke-linejoin="round"/>`
  }
  const { d, stroke, w, dash } = shape
  return svg`<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${round2(w)}" stroke-linecap="round" stroke-linejoin="round"${dash && svg` stroke-dasharray="${dash}"`}/>`
}

function paintShape(pen: CanvasRenderingContext2D, shape: Shape): void {
  if ('txt' in shape) {
    pen.font = `800 ${shape.fs}px ${BOARD_FONT}`
    pen.textAlign = 'center'
    pen.textBaseline = 'alphabetic'
    pen.fillStyle = shape.color
    pen.fillText(shape.txt, shape.x, shape.y + baseline(shape.fs))
    return
  }
  const outline = new Path2D(shape.d)
  if ('fill' in shape) {
    pen.fillStyle = shape.fill
    pen.fill(outline)
    return
  }
  pen.strokeStyle = shape.stroke
  pen.lineWidth = shape.w
  pen.lineCap = 'round'
  pen.lineJoin = 'round'
  pen.setLineDash(shape.dash ? shape.dash.split(' ').map(Number) : [])
  pen.stroke(outline)
}

/** How far the baseline of a text in capitals or figures lies below its centre. */
function baseline(size: number): number {
  return 0.36 * size
}
