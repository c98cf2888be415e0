import { isAnchorable } from '../../model/anchors.ts'
import { boardContext, findItem } from '../../model/context.ts'
import type { LineItem } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'

/** What a locked arrow is tied to is pinned: moving it would move the arrow. */

export function isPinned(id: string): boolean {
  return isAnchorable(findItem(id)) && pinningLines(id).length > 0
}

/** The locked lines that end on an item. */
export function pinningLines(id: string): LineItem[] {
  return (boardContext.board?.items ?? []).filter(
    (item): item is LineItem =>
      item.t === 'line' && item.lock === true && [item.a1, item.a2].some(ref => endsOn(ref, id)),
  )
}

/** Whether a line's end is tied to the item `id`. `ref` is what the end is tied to: without `k`, an end of another line. */
export function endsOn(ref: LineItem['a1'], id: string): boolean {
  return ref?.id === id && 'k' in ref
}

export function warnPinned(): void {
  showToast('Está unida a una flecha bloqueada: pulsa «Soltar» en su menú para moverla')
}
