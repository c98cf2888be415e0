import { clamp } from './clamp.ts'
import { isPageZoomed } from './page-zoom.ts'

/**
 * By how much a turn of the wheel zooms a drawing. On a zoomed page it returns nothing and leaves the event to the browser,
 * which needs it to move the page and to zoom back.
 */
export function wheelZoom(event: WheelEvent): number | undefined {
  if (isPageZoomed()) return undefined
  event.preventDefault()
  // The unit must be read first: otherwise Firefox converts a mouse's lines to pixels.
  const { deltaMode, deltaY, ctrlKey } = event
  if (deltaMode === WheelEvent.DOM_DELTA_LINE) return Math.exp(-deltaY * 0.05)
  // Browsers report two fingers that spread on a trackpad as Ctrl with very small turns of the wheel.
  return Math.exp(ctrlKey ? clamp(-deltaY / 100, -0.15, 0.15) : -deltaY * 0.0015)
}
