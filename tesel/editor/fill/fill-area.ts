import { polylinePathD } from '../../model/path-data.ts'
import { simplifyPolyline } from '../../model/polyline.ts'
import type { Point, SketchStroke } from '../../model/types.ts'
import { cellOutlines } from './cell-outlines.ts'
import { inkSheet } from './ink-sheet.ts'

/**
 * The area that strokes enclose around a point, as path data in metres, with the even-odd rule: strokes further inside leave
 * holes. Returns "open" if nothing encloses the point, "stroke" if it lies on a stroke. `u` is the view's unit of size.
 */
export function enclosedArea(
  strokes: readonly SketchStroke[],
  { x, y }: Point,
  u: number,
): 'open' | 'stroke' | { d: string } {
  const sheet = inkSheet(strokes, u)
  const { ink, columns, scale, left, top } = sheet
  const [column, row] = [Math.floor((x - left) * scale), Math.floor((y - top) * scale)]
  if (column < 0 || row < 0 || column >= columns || row >= sheet.rows) return 'open'
  const seed = row * columns + column
  if (ink[seed]) return 'stroke'

  const area = flood(ink, columns, seed)
  if (!area) return 'open'
  creepUnderInk(area, ink, columns)
  const outlines = cellOutlines(area, columns).map(outline =>
    simplifyPolyline(
      outline.map(p => ({ x: left + p.x / scale, y: top + p.y / scale })),
      0.05,
    ),
  )
  return { d: outlines.map(outline => `${polylinePathD(outline.slice(0, -1))}Z`).join('') }
}

/** The cells that can be reached without crossing ink. Undefined if the sheet's edge can be reached: the area is open. */
function flood(ink: Uint8Array, columns: number, seed: number): Uint8Array | undefined {
  const area = new Uint8Array(ink.length)
  const waiting = [seed]
  const visit = (cell: number) => {
    if (area[cell] || ink[cell]) return
    area[cell] = 1
    waiting.push(cell)
  }
  area[seed] = 1
  for (let cell = waiting.pop(); cell !== undefined; cell = waiting.pop()) {
    const column = cell % columns
    if (!column || column === columns - 1 || cell < columns || cell >= ink.length - columns) return
    visit(cell - 1)
    visit(cell + 1)
    visit(cell - columns)
    visit(cell + columns)
  }
  return area
}

/**
 * Lets the area reach the middle of the strokes around it, so that no grass shows between them. `ink` holds half of each
 * stroke's width in cells: the area grows into the stroke by that many.
 */
function creepUnderInk(area: Uint8Array, ink: Uint8Array, columns: number): void {
  const around = [-1, 1, -columns, columns]
  let reached: number[] = []
  area.forEach((inside, cell) => {
    if (inside && around.some(step => ink[cell + step])) reached.push(cell)
  })
  for (let depth = 1; reached.length; depth++) {
    const edge = reached
    reached = []
    for (const cell of edge)
      for (const step of around)
        if (!area[cell + step] && ink[cell + step]! >= depth) {
          area[cell + step] = 1
          reached.push(cell + step)
        }
  }
}
