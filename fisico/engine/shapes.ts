import { fixed, Markup, type MarkupValue, svg } from '../../common/markup.ts'
import type { Point } from './points.ts'

/** The few shapes that every drawing here is made of. Strokes have round ends and joins. */
export function disc([x, y]: Point, r: number, fill: string, edge?: Edge): Markup {
  return svg`<circle cx="${oneDecimal(x)}" cy="${oneDecimal(y)}" r="${oneDecimal(r)}" fill="${fill}"${edged(edge)}/>`
}

export function box(
  x: number,
  y: number,
  w: number,
  h: number,
  rx: number,
  fill: string,
  edge?: Edge,
): Markup {
  return svg`<rect x="${oneDecimal(x)}" y="${oneDecimal(y)}" width="${oneDecimal(w)}" height="${oneDecimal(h)}" rx="${oneDecimal(rx)}" fill="${fill}"${edged(edge)}/>`
}

export function shape(path: string, fill: string, edge?: Edge): Markup {
  return svg`<path d="${path}" fill="${fill}"${edged(edge)}/>`
}

export function stroke(path: string, colour: string, width: number, more?: MarkupValue): Markup {
  return svg`<path d="${path}" fill="none"${edged([colour, width])}${more}/>`
}

export function line(a: Point, b: Point, colour: string, width: number, more?: MarkupValue): Markup {
  return svg`<line x1="${oneDecimal(a[0])}" y1="${oneDecimal(a[1])}" x2="${oneDecimal(b[0])}" y2="${oneDecimal(b[1])}"${edged([colour, width])}${more}/>`
}

/** Path data with its numbers rounded to one decimal. */
export function d(parts: TemplateStringsArray, ...numbers: number[]): string {
  return parts.reduce((path, part, i) => path + fixed(numbers[i - 1]!, 1) + part)
}

/** The path of an arc around a point, by default the origin; angles in degrees. */
export function arc(r: number, from: number, to: number, [x, y]: Point = [0, 0]): string {
  const at = (angle: number) => [
    x + r * Math.cos((angle * Math.PI) / 180),
    y + r * Math.sin((angle * Math.PI) / 180),
  ]
  const [[x1, y1], [x2, y2]] = [at(from), at(to)] as [Point, Point]
  return d`M${x1} ${y1}A${r} ${r} 0 ${Math.abs(to - from) > 180 ? 1 : 0} ${to > from ? 1 : 0} ${x2} ${y2}`
}

/** A number for markup, rounded to one decimal. */
export function oneDecimal(value: number): Markup {
  return new Markup(fixed(value, 1))
}

type Edge = [colour: string, width: number]

function edged(edge: Edge | undefined): Markup | undefined {
  return (
    edge && svg` stroke="${edge[0]}" stroke-width="${edge[1]}" stroke-linecap="round" stroke-linejoin="round"`
  )
}
