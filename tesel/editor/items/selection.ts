import { boardContext, findItem } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { stepGroupMembers } from '../../model/steps.ts'
import type { BoardItem } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'

/** The selected items, one or several, without those that no longer exist. */
export function selectedItems(): BoardItem[] {
  const ids = session.multi.length ? session.multi : [session.sel ?? undefined]
  return ids.flatMap(id => findItem(id) ?? [])
}

/** Selects one item, several, or none. */
export function selectItems(ids: readonly string[]): void {
  selectItem(ids.length === 1 ? ids[0]! : null)
  if (ids.length > 1) session.multi = [...ids]
}

export function isAnythingSelected(): boolean {
  return session.sel !== null || session.multi.length > 0
}

export function clearSelection(): void {
  if (!isAnythingSelected()) return
  selectItem(null)
  renderBoard()
}

/**
 * Changes the selected items and, unless `onlySelected`, the other positions of selected people. Locked items stay as they
 * are. All changes made to one selection are one undo step: otherwise typing a name would need one for each letter.
 */
export function applyToSelection(change: (item: BoardItem) => unknown, onlySelected = false): void {
  const isFree = ({ lock }: BoardItem) => !lock
  const selected = selectedItems().filter(isFree)
  if (!selected.length) return
  const steps = onlySelected ? [] : selected.flatMap(stepsOf).filter(isFree)
  if (!session.popCk) pushUndo()
  session.popCk = true
  for (const item of new Set([...selected, ...steps])) change(item)
  markDirty()
  renderBoard()
}

export function groupMemberIds(group: string): string[] {
  return (boardContext.board?.items ?? []).filter(({ grp }) => grp === group).map(({ id }) => id)
}

/** The ids, each followed by the others of its group. */
export function expandToGroups(ids: readonly string[]): string[] {
  return [
    ...new Set(
      ids.flatMap(id => {
        const group = findItem(id)?.grp
        return group ? [id, ...groupMemberIds(group)] : id
      }),
    ),
  ]
}

function stepsOf(item: BoardItem): BoardItem[] {
  return item.t === 'tok' && item.pg ? stepGroupMembers(item.pg) : []
}
