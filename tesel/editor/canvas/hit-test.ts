import { boardContext, findItem } from '../../model/context.ts'
import { itemPoints } from '../../model/fit.ts'
import { visibleItems } from '../../model/layers.ts'
import { pointDistance } from '../../model/points.ts'
import { session } from '../../model/session.ts'
import type { BoardItem, MaterialItem, Point, TokenItem } from '../../model/types.ts'
import { directionAt, shifted } from '../../model/vector.ts'
import type { PointerPosition } from './gesture.ts'

/** Ids of the visible items in a selection box. For a line or zone, one of its points or its middle is enough. */
export function itemsInBox(a: Point, b: Point): string[] {
  return visibleItems()
    .filter(item => {
      const points = itemPoints(item)
      if (item.t === 'line' || item.t === 'zone')
        return [...points, middleOf(points)].some(p => pointInBox(p, a, b))
      return points[0] !== undefined && pointInBox(points[0], a, b)
    })
    .map(({ id }) => id)
}

function pointInBox({ x, y }: Point, a: Point, b: Point): boolean {
  return (
    x >= Math.min(a.x, b.x) && x <= Math.max(a.x, b.x) && y >= Math.min(a.y, b.y) && y <= Math.max(a.y, b.y)
  )
}

/** What a press has hit: a handle of the selection, else an item. */
export function hitBy({ target }: PointerEvent): { handle?: string; item?: string } {
  const from = target instanceof Element ? target : null
  const attribute = (name: 'h' | 'id') => from?.closest<SVGElement>(`#svg [data-${name}]`)?.dataset[name]
  return { handle: attribute('h'), item: attribute('id') }
}

/** All items under a pointer, the uppermost first. */
export function itemsUnder({ x, y }: Point): string[] {
  const ids = document
    .elementsFromPoint(x, y)
    .flatMap(element => element.closest<SVGElement>('#gItems [data-id]')?.dataset.id ?? [])
  return [...new Set(ids)]
}

/**
 * An item beside the point that a finger has touched: on a phone, people and material are smaller than a fingertip. The
 * nearest of them comes before lines, which are easier to hit elsewhere.
 */
export function itemBeside({ screen, field }: PointerPosition): BoardItem | undefined {
  let line: BoardItem | undefined
  for (const distance of [7, 14]) {
    const pieces: (TokenItem | MaterialItem)[] = []
    for (let turn = 0; turn < 360; turn += 45) {
      const at = shifted(screen, directionAt(turn), distance)
      const element = document.elementFromPoint(at.x, at.y)
      const item = findItem(element?.closest<SVGElement>('#gItems [data-id]')?.dataset.id)
      if (item?.t === 'tok' || item?.t === 'mat') pieces.push(item)
      if (item?.t === 'line') line ??= item
    }
    pieces.sort((a, b) => pointDistance(a, field) - pointDistance(b, field))
    if (pieces[0]) return pieces[0]
  }
  return line
}

/** A person under the finger who isn't selected, even where a badge of the selected person lies on top. */
export function personUnder({ field }: PointerPosition): BoardItem | undefined {
  const reach = 10 / boardContext.ppu()
  return visibleItems().find(
    item => item.t === 'tok' && item.id !== session.sel && pointDistance(item, field) < reach,
  )
}

function middleOf(points: readonly Point[]): Point {
  const sum = points.reduce((a, b) => ({ x: a.x + b.x, y: a.y + b.y }), { x: 0, y: 0 })
  return { x: sum.x / points.length, y: sum.y / points.length }
}
