/** Where dragged cards would land, and how the others make room. A slot is an index among the cards that stay. */

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Box extends Point {
  readonly width: number
  readonly height: number
}

export function holds({ x, y, width, height }: Box, point: Point, reach = 0): boolean {
  return point.x >= x && point.x <= x + width && point.y >= y - reach && point.y <= y + height + reach
}

export function distance(a: Point, b: Point): number {
  return Math.hypot(a.x - b.x, a.y - b.y)
}

function centreOf({ x, y, width, height }: Box): Point {
  return { x: x + width / 2, y: y + height / 2 }
}

function nearest(boxes: readonly Box[], point: Point): number {
  const distances = boxes.map(box => distance(centreOf(box), point))
  return distances.indexOf(Math.min(...distances))
}

/** Cards whose tops differ by no more than this stand side by side. */
const SAME_ROW = 8

function hasColumns(boxes: readonly Box[]): boolean {
  return boxes.some((box, index) => index > 0 && Math.abs(box.y - boxes[index - 1]!.y) <= SAME_ROW)
}

/**
 * The slot for cards that are dropped at `point`. `boxes` are all cards of a container, `dragged` the indexes of those being
 * dragged. In a grid these take the cell of the nearest card; in a list they go above or below it.
 */
export function slotAt(
  boxes: readonly Box[],
  dragged: ReadonlySet<number>,
  point: Point,
): number | undefined {
  const others = boxes.filter((_, index) => !dragged.has(index))
  if (!others.length) return undefined
  if (hasColumns(boxes)) return Math.min(nearest(boxes, point), others.length)
  const under = others.findIndex(box => holds(box, point))
  const index = under < 0 ? nearest(others, point) : under
  return point.y < centreOf(others[index]!).y ? index : index + 1
}

export function reordered<T>(items: readonly T[], isDragged: (item: T) => boolean, slot: number): T[] {
  return items.filter(item => !isDragged(item)).toSpliced(slot, 0, ...items.filter(isDragged))
}

/** Where each card stands once the dragged ones are in the slot. */
export function boxesAfter(boxes: readonly Box[], dragged: ReadonlySet<number>, slot: number): Box[] {
  const order = reordered([...boxes.keys()], index => dragged.has(index), slot)
  const isGrid = hasColumns(boxes)
  const after: Box[] = []
  // In a list, cards keep their own heights, and the gaps stay the same: `extra` is how far this moves the next one.
  let extra = 0
  order.forEach((index, position) => {
    const [own, taken] = [boxes[index]!, boxes[position]!]
    after[index] = isGrid ? taken : { ...own, y: taken.y + extra }
    extra += own.height - taken.height
  })
  return after
}

/** Over the middle half of a folder card a drop goes into it; over the rest, beside it. */
export function partOfFolder(box: Box, point: Point): { isMiddle: boolean; isAfter: boolean } {
  const across = (point.x - box.x) / box.width
  return { isMiddle: across >= 0.25 && across <= 0.75, isAfter: across >= 0.5 }
}

/** By how many places each of a row's cards moves when the one at `from` goes to `slot`. */
export function rowShifts(count: number, from: number, slot: number): number[] {
  const indexes = [...Array(count).keys()]
  const order = reordered(indexes, index => index === from, slot)
  return indexes.map(index => order.indexOf(index) - index)
}

/** Which way to scroll with the pointer within `margin` of either end: -1, 1 or 0. */
export function edgeDirection(position: number, start: number, end: number, margin: number): number {
  return Number(position > end - margin) - Number(position < start + margin)
}
