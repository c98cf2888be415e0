import { isPageZoomed } from '../../../common/page-zoom.ts'
import { lerpPoint, pointDistance } from '../../model/points.ts'
import { session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { cancelGesture, currentGesture } from '../canvas/gesture.ts'
import { hideMagnifier } from '../canvas/magnifier.ts'
import { cancelTwoTapLine } from '../canvas/two-tap.ts'
import { toFieldPoint } from '../canvas/viewport.ts'
import { zoomAt } from '../canvas/zoom.ts'
import { endSketchStroke } from '../sketch/sketch-pointer.ts'

/** Two fingers zoom the field by their distance. The point of the field that was `between` them at first follows them. */
interface Pinch {
  spread: number
  factor: number
  between: Point
  /** On a zoomed page two fingers zoom the page, not the field. */
  holdsPage: boolean
}

/** `takeBack` takes back what the first finger has changed. */
export function startPinch(a: Point, b: Point, takeBack?: () => void): void {
  cancelTwoTapLine()
  endSketchStroke()
  hideMagnifier()
  const begun = currentGesture()
  cancelGesture()
  // Without a gesture, the press may have placed a formation or a shot cone.
  if (!begun || begun.places) takeBack?.()
  const { x: clientX, y: clientY } = lerpPoint(a, b, 0.5)
  session.pinch = {
    spread: pointDistance(a, b) || 1,
    factor: session.zoom.k,
    between: toFieldPoint({ clientX, clientY }),
    holdsPage: isPageZoomed(),
  } satisfies Pinch
  bumpRev()
}

export function movePinch(a: Point, b: Point): void {
  const { spread, factor, between, holdsPage } = session.pinch as Pinch
  if (!holdsPage) zoomAt((factor * pointDistance(a, b)) / spread, between, lerpPoint(a, b, 0.5))
}

export function endPinch(): void {
  session.pinch = null
  bumpRev()
}
