import { findItem } from '../../model/context.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import type { BoardItem, LineItem, MeasureItem, ZoneShape } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { renderAnchorDots } from '../canvas/anchor-dots.ts'
import { pickConeTarget } from '../canvas/cone-pick.ts'
import { isDoubleTap, rememberTap } from '../canvas/double-tap.ts'
import { beginGesture, type Gesture, type PointerPosition } from '../canvas/gesture.ts'
import { isTokenPart } from '../canvas/handles.ts'
import { hitBy, itemBeside, itemsUnder, personUnder } from '../canvas/hit-test.ts'
import { markHeldHandle, renderSelection } from '../canvas/selection-overlay.ts'
import { isConeTool, setTrayCollapsed } from '../canvas/tool-state.ts'
import { cancelTwoTapLine, waitingEnd } from '../canvas/two-tap.ts'
import { addBendPoint, removeBendPoint } from '../items/bend-points.ts'
import { snapEnd, snapLineEnd } from '../items/create.ts'
import { isBendable } from '../items/item-kinds.ts'
import { isPinned, warnPinned } from '../items/pins.ts'
import { clearSelection, groupMemberIds, selectedItems, selectItems } from '../items/selection.ts'
import { toolInfo } from '../tools/tool-catalog.ts'
import { dragHandleGesture, rotateSelectionGesture } from './drag-handle.ts'
import { drawMeasureGesture, drawZoneGesture } from './draw-area.ts'
import { drawLineGesture } from './draw-line.ts'
import { marqueeGesture } from './marquee.ts'
import { moveItemGesture, moveSelectionGesture } from './move-item.ts'
import { pinnedGesture } from './pinned.ts'
import { placeToolGesture } from './place-tool.ts'

/** Begins what a press of the main button is for: a handle, the active tool, an item or, on empty grass, a selection box. */
export function press(at: PointerPosition, event: PointerEvent): void {
  const { handle, item: id } = hitBy(event)
  const isTouch = event.pointerType === 'touch'
  // A badge of the selected person may cover another person: a finger then means that person.
  const person = isTouch && isTokenPart(handle) ? personUnder(at) : undefined
  if (handle && !person && pressHandle(at, handle)) return
  const item = person ?? findItem(id) ?? (isTouch ? itemBeside(at) : undefined)
  if (session.tool !== 'select') applyTool(at)
  else if (item) pressItem(at, item, event)
  else beginGesture(marqueeGesture(at))
}

/** Returns whether the handle took the press; if not, the press is for what lies below. */
function pressHandle(at: PointerPosition, key: string): boolean {
  const items = selectedItems()
  const [item] = items
  const several = session.multi.length > 0
  if (!item || (several ? key !== 'mrot' : item.lock)) return false

  const bend = item.t === 'line' && key.startsWith('q') ? Number(key.slice(1)) : undefined
  const movesAll = several || ['scale', 'rot', 'size'].includes(key)
  if (movesAll && items.some(({ id }) => isPinned(id))) warnPinned()
  else if (bend !== undefined && isDoubleTap(item.id + key, at.screen))
    removeBendPoint(item as LineItem, bend)
  else {
    const gesture = several ? rotateSelectionGesture(at) : dragHandleGesture(at, item, key)
    if (!gesture) return true
    beginGesture(gesture)
    markHeldHandle(key)
    renderSelection()
    bumpRev()
  }
  return true
}

function applyTool(at: PointerPosition): void {
  if (isConeTool()) {
    pickConeTarget(at.field)
    return
  }
  clearSelection()
  if (session.fs && !session.fsmin) setTrayCollapsed(true)
  const { t, k } = toolInfo(session.tool)
  if (t === 'line') drawLine(at, k)
  else if (t === 'zone') beginGesture(drawZoneGesture(at, k as ZoneShape))
  else if (t === 'meas') beginGesture(drawMeasureGesture(at, k as MeasureItem['kind']))
  else {
    const gesture = placeToolGesture(at)
    if (!gesture) return
    beginGesture(gesture)
    renderBoard()
  }
}

/** Begins a new line, or gives the waiting line its second end. */
function drawLine(at: PointerPosition, kind: string): void {
  const waiting = waitingEnd()
  cancelTwoTapLine()
  const start = waiting ?? snapEnd(at.field)
  beginGesture(drawLineGesture(at, kind, start, waiting ? snapLineEnd(at.field, waiting) : undefined))
  renderAnchorDots(start.anchor)
}

function pressItem(at: PointerPosition, item: BoardItem, { ctrlKey, metaKey, shiftKey }: PointerEvent): void {
  const isAdding = ctrlKey || metaKey || shiftKey
  const isSelected = session.sel === item.id
  if (item.t === 'line' && isBendable(item) && isSelected && !item.lock && !isAdding) {
    if (isDoubleTap(item.id, at.screen)) {
      addBendPoint(item, at.field)
      return
    }
  } else rememberTap(item.id, at.screen)

  const members = item.grp ? groupMemberIds(item.grp) : [item.id]
  if (isAdding) addOrRemove(item.id, members)
  else {
    const gesture =
      members.length > 1 || session.multi.includes(item.id)
        ? takeSelection(at, item, members)
        : takeItem(at, item, isSelected ? itemsUnder(at.screen) : [])
    // Begins before the repaint, which would otherwise show the popover: that stays hidden during a gesture.
    if (gesture) beginGesture(gesture)
  }
  renderBoard()
}

function addOrRemove(id: string, members: readonly string[]): void {
  const selected = selectedItems().map(item => item.id)
  selectItems(
    selected.includes(id)
      ? selected.filter(other => !members.includes(other))
      : [...new Set([...selected, ...members])],
  )
}

function takeSelection(at: PointerPosition, held: BoardItem, members: readonly string[]): Gesture | null {
  if (!session.multi.includes(held.id)) selectItems(members)
  // Locked items stay where they are; the rest of the selection can be dragged.
  if (held.lock) return null
  const items = selectedItems().filter(({ lock }) => !lock)
  return items.some(({ id }) => isPinned(id)) ? pinnedGesture(at) : moveSelectionGesture(at, held, items)
}

function takeItem(at: PointerPosition, item: BoardItem, stack: readonly string[]): Gesture {
  if (session.sel !== item.id) selectItem(item.id)
  // Locked items and measures of zones can only be tapped, to select what lies below. The gesture gets a copy, so that a
  // drag doesn't move the item itself.
  if (item.lock || (item.t === 'meas' && item.z)) return moveItemGesture(at, { ...item }, stack)
  return isPinned(item.id) ? pinnedGesture(at) : moveItemGesture(at, item, stack)
}
