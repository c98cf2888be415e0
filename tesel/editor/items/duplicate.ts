import { boardContext, viewUnit } from '../../model/context.ts'
import { itemPoints } from '../../model/fit.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import type { BoardItem, Point } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'
import { copyItems } from './copies.ts'
import { areTogether } from './create.ts'
import { shiftPoints } from './item-points.ts'
import { nextTokenNumber } from './numbering.ts'
import { selectedItems, selectItems } from './selection.ts'
import { bringWithinReach, withinReach } from './within-reach.ts'

/** Puts a copy of what is selected beside it, and selects the copy. */
export function duplicateSelection(): void {
  const { board } = boardContext
  const { items } = copyItems(selectedItems())
  if (!board || !items.length) return
  pushUndo()
  for (const item of items) standAlone(item)
  moveBesideOriginals(items, (session.multi.length ? 2 : 1.6) * viewUnit())
  if (session.multi.length) {
    const isZone = ({ t }: BoardItem) => t === 'zone'
    board.items = [...items.filter(isZone), ...board.items, ...items.filter(item => !isZone(item))]
  } else {
    giveNumber(items[0]!)
    board.items.push(...items)
  }
  selectItems(items.map(({ id }) => id))
  renderBoard()
}

/** Moves copies beside their originals, where both can be seen. */
export function moveBesideOriginals(items: readonly BoardItem[], away: number): void {
  const aside = wayBeside(items, away)
  for (const item of items) shiftPoints(item, item, aside)
  bringWithinReach(items)
}

/** How far copies are moved: right and down; or left and up, if they would leave the view or cover an earlier copy. */
function wayBeside(items: readonly BoardItem[], away: number): Point {
  const points = items.flatMap(itemPoints)
  const hasRoom = (by: number) => {
    const moved = points.map(({ x, y }) => ({ x: x + by, y: y + by }))
    return moved.every(p => areTogether(p, withinReach(p))) && !areTaken(moved)
  }
  const by = !hasRoom(away) && hasRoom(-away) ? -away : away
  return { x: by, y: by }
}

/** Whether an item lies at each of the points. Measures of zones have no position of their own: their points are skipped. */
export function areTaken(points: readonly Point[]): boolean {
  const others = boardContext.board!.items.flatMap(itemPoints)
  return points.every(p => Number.isNaN(p.x) || others.some(other => areTogether(p, other)))
}

/** A copied position becomes a person of its own, and the copied shot line of a shot cone an ordinary arrow. */
function standAlone(item: BoardItem): void {
  if (item.t === 'tok') {
    delete item.pg
    delete item.ps
  }
  if (item.t === 'line') {
    delete item.cn
    delete item.cf
  }
}

/** Gives a copied person the next number, and takes any copy out of its original's group. */
function giveNumber(item: BoardItem): void {
  delete item.grp
  if (item.t === 'tok' && item.kind !== 'co' && /^\d+$/.test(String(item.num)))
    item.num = nextTokenNumber(item.kind)
}
