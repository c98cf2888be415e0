import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { snapToGuides } from '../../model/snap.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { placeItem } from '../tools/place-item.ts'
import { dragGesture } from './drag.ts'
import { itemDrag } from './move-item.ts'

/** Places the tool's item, which the same press can then drag. A formation is placed, too, but can't be dragged. */
export function placeToolGesture(from: PointerPosition): Gesture | null {
  const item = placeItem(session.tool, from.field)
  const { board } = boardContext
  if (!item || !board) return null
  if (board.grid) {
    const { x, y } = snapToGuides(item.x, item.y, [item.id], false)
    Object.assign(item, { x, y })
  }
  return dragGesture(from, itemDrag(from, item), true)
}
