import { session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { renderAnchorDots } from './anchor-dots.ts'
import { renderConePicks } from './cone-pick.ts'
import { renderLockBadges } from './lock-badges.ts'
import { renderSelection } from './selection-overlay.ts'
import { applyViewBox, resetZoom, screenMatrix, toScreenPoint } from './viewport.ts'

/** Zooms to `factor`, with the field's point `anchor` at the point `screen` of the screen. */
export function zoomAt(factor: number, anchor: Point, screen: Point): void {
  const { zoom } = session
  zoom.k = factor
  applyViewBox()
  const [at, matrix] = [toScreenPoint(anchor), screenMatrix()]
  if (at && matrix) {
    zoom.cx -= (screen.x - at.x) / matrix.a
    zoom.cy -= (screen.y - at.y) / matrix.d
    applyViewBox()
  }
  renderSelection()
  repaintMarks()
  bumpRev()
}

export function showWholeView(): void {
  resetZoom()
  applyViewBox()
  renderSelection()
  repaintMarks()
  bumpRev()
}

let waiting = false

/** Repaints what keeps its size on the screen (lock badges, anchor dots, cone picks), at most once a frame. */
function repaintMarks(): void {
  if (waiting) return
  waiting = true
  requestAnimationFrame(() => {
    waiting = false
    renderLockBadges()
    renderAnchorDots()
    if (session.conePick.length) renderConePicks()
  })
}
