import { anchorPoints } from '../../model/anchors.ts'
import { boardContext, findItem } from '../../model/context.ts'
import { endPoints } from '../../model/lines.ts'
import { deepClone } from '../../model/records.ts'
import { selectItem, session } from '../../model/session.ts'
import { snapFeedback } from '../../model/snap-feedback.ts'
import type { BoardItem, Point } from '../../model/types.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { renderGuides } from '../canvas/guides.ts'
import { moveItem, moveItems, type SnapResult } from '../canvas/move-items.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { isPinned } from '../items/pins.ts'
import { groupMemberIds } from '../items/selection.ts'
import { type Drag, dragGesture } from './drag.ts'

/** Drags one item. A tap selects the next one below it instead: `stack` has the ids of all items under the finger. */
export function moveItemGesture(from: PointerPosition, item: BoardItem, stack: readonly string[]): Gesture {
  return dragGesture(from, { ...itemDrag(from, item), tap: () => selectBelow(item.id, stack) })
}

export function itemDrag(from: PointerPosition, item: BoardItem): Drag {
  const copy = deepClone(item)
  let moving = false
  return {
    items: [item],
    follow(at) {
      moving = true
      return showSnapResult(moveItem(item, copy, wayTo(from, at)))
    },
    anchorsNear() {
      if (item.t === 'line') return endPoints(item)
      return item.t === 'zone' && moving ? anchorPoints(item) : []
    },
  }
}

/** Drags several items by one of them, `held`. */
export function moveSelectionGesture(
  from: PointerPosition,
  held: BoardItem,
  items: readonly BoardItem[],
): Gesture {
  const copies = deepClone(items)
  return dragGesture(from, {
    items,
    follow: at => showSnapResult(moveItems(items, copies, wayTo(from, at), items.indexOf(held))),
    tap() {
      const isGrouped = held.grp && groupMemberIds(held.grp).length > 1
      if (!isGrouped) selectItem(held.id)
    },
  })
}

function wayTo(from: PointerPosition, { field }: PointerPosition): Point {
  return { x: field.x - from.field.x, y: field.y - from.field.y }
}

function showSnapResult({ found = null, hot, guides, mark }: SnapResult) {
  snapFeedback('m', found)
  if (guides) renderGuides(guides, 1 / boardContext.ppu())
  else paintLayer('gTemp', mark)
  return hot
}

function selectBelow(id: string, stack: readonly string[]): void {
  const next = stack[(stack.indexOf(id) + 1) % stack.length]
  if (next && next !== session.sel && findItem(next) && !isPinned(next)) selectItem(next)
}
