import { findItem } from '../../model/context.ts'
import { formatMetres, lineLength, measureText } from '../../model/measures.ts'
import { session } from '../../model/session.ts'
import { findConeShotLine } from '../../model/shot-cones.ts'
import { stepGroupMembers } from '../../model/steps.ts'
import type { BoardItem } from '../../model/types.ts'
import { isPinned } from '../items/pins.ts'
import { groupMemberIds } from '../items/selection.ts'

/** A text that identifies the selection; empty if nothing is selected. */
export function selectionRef(): string {
  return session.multi.length ? `m:${session.multi.join()}` : (session.sel ?? '')
}

interface MultiSelection {
  count: number
  /** Null unless all items have the same colour. */
  colour: string | null
  grouped: boolean
  allLocked: boolean
  anyLocked: boolean
}

export function multiSelection(): MultiSelection {
  const items = session.multi.flatMap(id => findItem(id) ?? [])
  const colours = new Set(items.map(item => ('color' in item ? item.color : null)))
  const [group, ...others] = new Set(items.map(({ grp }) => grp))
  return {
    count: items.length,
    colour: colours.size === 1 ? [...colours][0]! : null,
    grouped: !!group && !others.length && groupMemberIds(group).length === items.length,
    allLocked: items.every(({ lock }) => lock),
    anyLocked: items.some(({ lock }) => lock),
  }
}

/**
 * All that the popover's controls show of the selection, as one text; null when nothing is selected. Typed texts and
 * positions are left out, since a change of the key closes an open list.
 */
export function selectionKey(): string | null {
  if (session.multi.length) {
    const selection = multiSelection()
    return selection.count ? JSON.stringify(selection) : null
  }
  const item = findItem(session.sel ?? undefined)
  if (!item) return null
  const fields = JSON.stringify(item, (field, value) => (NOT_SHOWN.has(field) ? undefined : value))
  return `${fields}|${isPinned(item.id)}|${derived(item)}`
}

const NOT_SHOWN = new Set(
  'x y x1 y1 x2 y2 cx cy pts a1 a2 nt ndx ndy w h rot s fr grp la num label text name'.split(' '),
)

/** What the popover's controls show that isn't stored in the item itself. */
function derived(item: BoardItem): string | number | boolean {
  if (item.t === 'tok') return item.pg ? stepGroupMembers(item.pg).length : 0
  if (item.t === 'meas') return measureText(item)
  if (item.t === 'line') return item.kind === 'dim' && formatMetres(lineLength(item))
  return item.t === 'cone' && !!findConeShotLine(item)
}
