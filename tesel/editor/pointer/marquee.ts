import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import { pointDistance } from '../../model/points.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'
import { type Gesture, type PointerPosition, tapSlack } from '../canvas/gesture.ts'
import { itemsInBox } from '../canvas/hit-test.ts'
import { MINT } from '../canvas/selection-marks.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { expandToGroups, selectItems } from '../items/selection.ts'

/** Draws a box over the field and selects the items in it; a tap on the empty field clears the selection. */
export function marqueeGesture(from: PointerPosition): Gesture {
  let corner: Point | null = null
  return {
    move({ field, screen }) {
      if (!corner && pointDistance(screen, from.screen) <= tapSlack()) return
      corner = field
      paintLayer('gTemp', boxSvg(from.field, corner))
    },
    release() {
      paintLayer('gTemp')
      if (corner) selectItems(expandToGroups(itemsInBox(from.field, corner)))
      else selectItem(null)
      renderBoard()
    },
    cancel: () => paintLayer('gTemp'),
  }
}

function boxSvg(a: Point, b: Point) {
  const px = 1 / boardContext.ppu()
  return svg`<rect x="${Math.min(a.x, b.x)}" y="${Math.min(a.y, b.y)}" width="${Math.abs(b.x - a.x)}" height="${Math.abs(b.y - a.y)}" fill="${MINT}" fill-opacity=".12" stroke="${MINT}" stroke-width="${1.5 * px}" stroke-dasharray="${5 * px} ${4 * px}" pointer-events="none"/>`
}
