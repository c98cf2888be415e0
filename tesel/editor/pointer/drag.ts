import { dragShare } from '../../../common/fingertip.ts'
import type { Anchor } from '../../model/anchors.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { lerpPoint, pointDistance } from '../../model/points.ts'
import { renderBoard } from '../../model/render-board.ts'
import { scheduleLiveRender } from '../../model/render-hooks.ts'
import type { BoardItem } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { cancelGesture, type Gesture, type PointerPosition, tapSlack } from '../canvas/gesture.ts'
import { markHeldHandle } from '../canvas/selection-overlay.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { bringWithinReach } from '../items/within-reach.ts'

export interface Drag extends Pick<Gesture, 'anchorsNear' | 'lineEnd' | 'showTargets'> {
  /** What is being dragged. */
  items: readonly BoardItem[]
  /** Follows the pointer; returns the anchor to highlight. */
  follow: (at: PointerPosition) => Anchor | null | undefined
  /** Called when the pointer is released without having moved. */
  tap?: () => unknown
  /** Called when the items are released where they were dragged to. */
  drop?: () => void
  /** Called however the gesture ends: with a drop, with a tap, or cancelled. */
  end?: () => unknown
}

/**
 * A gesture that changes what is on the board. Nothing moves until the pointer clearly does. The whole drag is one step
 * to undo; `places` says that the press has just placed the item, and with it has stored that step already.
 */
export function dragGesture(from: PointerPosition, drag: Drag, places = false): Gesture {
  let moved = false
  // Undo in the middle of a drag replaces the board's items: the dragged ones are no longer among them.
  const areOnBoard = () => drag.items.every(item => boardContext.board?.items.includes(item))

  function letGo(): void {
    markHeldHandle(null)
    paintLayer('gTemp')
    drag.end?.()
    // If the draft was saved in the middle of the drag, it must be saved again.
    if (moved) markDirty()
  }

  /** However the drag ended, brings its items back into the view, where they can be grabbed again. */
  function show(): void {
    if (moved || places) bringWithinReach(drag.items)
    renderBoard()
  }

  return {
    places,
    anchorsNear: drag.anchorsNear,
    lineEnd: drag.lineEnd,
    showTargets: drag.showTargets,
    move(at) {
      const way = pointDistance(at.screen, from.screen)
      if (!moved && way <= tapSlack()) return
      if (!areOnBoard()) {
        cancelGesture()
        return
      }
      if (!moved) {
        if (!places) pushUndo()
        moved = true
        bumpRev()
      }
      // A finger rolls while it taps: what it drags starts slowly, and then catches up.
      const share = boardContext.touchUI ? dragShare(way) : 1
      scheduleLiveRender(drag.follow({ ...at, field: lerpPoint(from.field, at.field, share) }) ?? null)
    },
    release() {
      letGo()
      if (moved) drag.drop?.()
      else drag.tap?.()
      show()
    },
    cancel() {
      letGo()
      show()
    },
  }
}
