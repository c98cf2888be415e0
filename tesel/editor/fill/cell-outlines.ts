import type { Point } from '../../model/types.ts'

/**
 * The outlines of the marked cells, holes included, each a closed path. It runs through the middles of the
 * cells' sides, so that slanted edges come out straight.
 */
export function cellOutlines(marked: Uint8Array, columns: number): Point[][] {
  const sides = outerSides(marked, columns)
  const outlines: Point[][] = []
  for (const [start, ends] of sides)
    while (ends.length) {
      const outline: Point[] = []
      let corner = start
      do {
        const next = sides.get(corner)!.pop()!
        outline.push(between(corner, next, columns + 1))
        corner = next
      } while (corner !== start)
      outlines.push([...outline, outline[0]!])
    }
  return outlines
}

/**
 * The sides between marked and blank cells, clockwise around the marked ones: for each corner of the grid where sides
 * begin, the corners where they end.
 */
function outerSides(marked: Uint8Array, columns: number): Map<number, number[]> {
  const sides = new Map<number, number[]>()
  const add = (from: number, to: number) => {
    const ends = sides.get(from)
    if (ends) ends.push(to)
    else sides.set(from, [to])
  }
  const width = columns + 1
  marked.forEach((mark, cell) => {
    if (!mark) return
    const corner = Math.floor(cell / columns) * width + (cell % columns)
    if (!marked[cell - columns]) add(corner, corner + 1)
    if (!marked[cell + 1]) add(corner + 1, corner + 1 + width)
    if (!marked[cell + columns]) add(corner + 1 + width, corner + width)
    if (!marked[cell - 1]) add(corner + width, corner)
  })
  return sides
}

/** The point halfway between two corners of cells. Corners are numbered row by row, `width` in each. */
function between(a: number, b: number, width: number): Point {
  return { x: ((a % width) + (b % width)) / 2, y: (Math.floor(a / width) + Math.floor(b / width)) / 2 }
}
