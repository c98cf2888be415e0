import { boardContext, fieldView, viewUnit } from '../../model/context.ts'
import { fitItemsToView, itemPoints } from '../../model/fit.ts'
import { deepClone } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { saveClip, session } from '../../model/session.ts'
import { resolveConePoints } from '../../model/shot-cones.ts'
import type { BoardItem, ConeRef } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { type Copies, copyItems, renamed, withoutOrphanedMeasures } from './copies.ts'
import { areTaken, moveBesideOriginals } from './duplicate.ts'
import { selectedItems, selectItems } from './selection.ts'

/** Copies items from one board to another. What was copied is still there after a reload. */

export function copySelection(): void {
  const items = withoutOrphanedMeasures(selectedItems())
  if (!items.length || !boardContext.board) return
  // Stores a shot cone's present shape: the copy keeps it if the people at its corners are not copied.
  for (const item of items) if (item.t === 'cone') resolveConePoints(item)
  session.clip = { from: boardContext.board.id, n: items.length, items: deepClone(items) }
  saveClip()
  showToast(
    `${items.length === 1 ? 'Copiado' : `${items.length} elementos copiados`}: abre otra pizarra y pulsa «Pegar»`,
  )
  bumpRev()
}

export function dropClip(): void {
  emptyClip()
  bumpRev()
  showToast('Copia descartada')
}

/** Whether to offer pasting: not on the board that was copied from, where copies would cover their originals. */
export function canPaste(): boolean {
  return !!session.clip && session.clip.from !== boardContext.board?.id
}

export function pasteClip(): void {
  const { board } = boardContext
  if (!session.clip || !board) return
  const copies = copyItems(session.clip.items)
  const { items } = copies
  pushUndo()
  tieAgain(copies)
  // On the board that they come from, or a copy of it, the copies would hide the originals: they are put beside these.
  if (areTaken(items.flatMap(itemPoints))) moveBesideOriginals(items, 2 * viewUnit())
  else if (items.some(isOutOfSight)) fitItemsToView(items, board.view)
  const isUnder = ({ t }: BoardItem) => t === 'zone' || t === 'meas'
  board.items = [...items.filter(isUnder), ...board.items, ...items.filter(item => !isUnder(item))]
  emptyClip()
  selectItems(items.map(({ id }) => id))
  renderBoard()
  const count = items.length === 1 ? 'Pegado 1 elemento' : `Pegados ${items.length} elementos`
  showToast(`${count}: arrástralos para colocarlos`)
}

function emptyClip(): void {
  session.clip = null
  saveClip()
}

/** Ties copies to each other as their originals were: a person's positions; a shot cone, its shot line and its people. */
function tieAgain({ items, ids }: Copies): void {
  const stepsOf = renamed('p')
  const copied = (ref: ConeRef): ConeRef => {
    if (ref.id === undefined) return ref
    const id = ids.get(ref.id)
    return id ? { ...ref, id } : {}
  }
  for (const item of items) {
    if (item.t === 'tok' && item.pg) item.pg = stepsOf(item.pg)
    if (item.t === 'cone') Object.assign(item, { a: copied(item.a), b: copied(item.b), s: copied(item.s) })
    if (item.t !== 'line' || !item.cn) continue
    const cone = ids.get(item.cn)
    if (cone) item.cn = cone
    else {
      delete item.cn
      delete item.cf
    }
  }
}

/** The boards' views differ: what lay far up one field may lie beyond the edge of another. */
function isOutOfSight(item: BoardItem): boolean {
  const [left, top, width, height] = fieldView(boardContext.board?.view).vb
  return itemPoints(item).some(({ x, y }) => x < left || x > left + width || y < top || y > top + height)
}
