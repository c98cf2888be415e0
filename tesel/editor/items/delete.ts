import { boardContext, findItem } from '../../model/context.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { stepGroupMembers } from '../../model/steps.ts'
import type { BoardItem, LineItem, TokenItem } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { endsOn } from './pins.ts'
import { selectedItems } from './selection.ts'

/** Deletes what is selected, with what makes no sense without it. Locked items stay. */
export function deleteSelection(): void {
  const selected = selectedItems()
  const free = selected.filter(({ lock }) => !lock)
  if (!selected.length) return
  if (!free.length) {
    showToast(
      session.multi.length
        ? 'Están bloqueados: desbloquéalos para borrarlos'
        : 'Está bloqueado: desbloquéalo para borrarlo',
    )
    return
  }
  pushUndo()
  const chain = session.multi.length ? [] : unlinkPosition(free[0]!)
  remove(new Set(chain.length ? chain : [...free, ...free.flatMap(shotOf)]))
  selectItem(null)
  renderBoard()
}

function remove(gone: ReadonlySet<BoardItem>): void {
  const { board } = boardContext
  if (board) board.items = board.items.filter(item => !gone.has(item))
}

function lines(): LineItem[] {
  return (boardContext.board?.items ?? []).filter(item => item.t === 'line')
}

function shotOf(item: BoardItem): LineItem[] {
  return item.t === 'cone' ? lines().filter(({ cn }) => cn === item.id) : []
}

/**
 * Takes one position of a person out of the person's path. `item` is the position, or the line that leads there. Ties the
 * line from the previous position to the next one, and returns what must be deleted: for other items, an empty list.
 */
function unlinkPosition(item: BoardItem): BoardItem[] {
  const token = item.t === 'line' ? stepAtEnd(item) : item
  if (token?.t !== 'tok' || !token.pg) return []
  const steps = stepGroupMembers(token.pg)
  const place = steps.indexOf(token)
  const [before, after] = [steps[place - 1], steps[place + 1]]
  const [incoming, outgoing] = [linkBetween(before, token), linkBetween(token, after)]
  if (incoming && after) incoming.a2 = { id: after.id, k: 'a' }
  return [token, after ? undefined : incoming, outgoing].filter(gone => gone !== undefined)
}

/** The position that a line connects with the previous one; undefined for other lines, such as one that leads back. */
function stepAtEnd(line: LineItem): TokenItem | undefined {
  const to = findItem(line.a2?.id)
  if (to?.t !== 'tok' || !to.pg || to.lock) return
  const steps = stepGroupMembers(to.pg)
  return linkBetween(steps[steps.indexOf(to) - 1], to) === line ? to : undefined
}

function linkBetween(from: TokenItem | undefined, to: TokenItem | undefined): LineItem | undefined {
  return from && to && lines().find(({ a1, a2 }) => endsOn(a1, from.id) && endsOn(a2, to.id))
}
