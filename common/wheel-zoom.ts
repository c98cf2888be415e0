import { clamp } from './clamp.ts'
import { isPageZoomed } from './page-zoom.ts'

/**
 * What Chrome and Safari report on a Mac when a mouse's wheel turns slowly by one notch: elsewhere it is some 100 pixels. Quick
 * turns are multiples of it, and a trackpad's are whole pixels.
 */
const MAC_NOTCH = 4.000244140625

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
  if (deltaY % MAC_NOTCH === 0) return Math.exp(-Math.sign(deltaY) * 0.15)
  // Browsers report two fingers that spread on a trackpad as Ctrl with very small turns of the wheel.
  return Math.exp(ctrlKey ? clamp(-deltaY / 100, -0.15, 0.15) : -deltaY * 0.0015)
}
