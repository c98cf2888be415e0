import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { snapToGuides } from '../../model/snap.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { placeItem } from '../tools/place-item.ts'
import { dragGesture } from './drag.ts'
import { itemDrag } from './move-item.ts'

/** Puts down what the tool holds; the same press may drag it on. Formations are placed where they belong. */
export function placeToolGesture(from: PointerPosition): Gesture | null {
  const { redoS, dirty } = session
  const item = placeItem(session.tool, from.field)
  const { board } = boardContext
  if (!item || !board) return null
  if (board.grid) {
    const { x, y } = snapToGuides(item.x, item.y, [item.id], false)
    Object.assign(item, { x, y })
  }
  return {
    ...dragGesture(from, itemDrag(from, item), true),
    takeBack() {
      if (!board.items.includes(item)) return
      board.items = board.items.filter(other => other !== item)
      session.undoS.pop()
      // A draft may hold the item already.
      markDirty()
      Object.assign(session, { redoS, dirty })
      selectItem(null)
      renderBoard()
    },
  }
}
