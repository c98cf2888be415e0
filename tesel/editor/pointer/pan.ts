import { boardContext } from '../../model/context.ts'
import { pointDistance } from '../../model/points.ts'
import { session } from '../../model/session.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { pickTool } from '../canvas/tool-state.ts'
import { applyViewBox } from '../canvas/viewport.ts'
import { showPanCursor } from './space-key.ts'

/** Scrolls over the field. A right click without a drag puts the active tool away. */
export function panGesture(from: PointerPosition, isRightButton: boolean): Gesture {
  const { cx, cy } = session.zoom
  let moved = false
  showPanCursor('grabbing')
  return {
    move({ screen }) {
      moved ||= pointDistance(screen, from.screen) > 5
      if (!moved) return
      const ppu = boardContext.ppu()
      session.zoom.cx = cx - (screen.x - from.screen.x) / ppu
      session.zoom.cy = cy - (screen.y - from.screen.y) / ppu
      applyViewBox()
    },
    release() {
      showPanCursor()
      if (isRightButton && !moved && session.tool !== 'select') {
        pickTool(null)
        showToast('Terminado')
      } else bumpRev()
    },
    cancel: showPanCursor,
  }
}
