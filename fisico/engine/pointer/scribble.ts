import { isPageZoomed } from '../../../common/page-zoom.ts'

/**
 * iPads with "Scribble" turned on take some of an Apple Pencil's quick presses for handwriting, and the page never hears of them.
 * They don't where the page prevents what the pencil's touches do by default.
 */
export function keepFromScribble(touched: EventTarget): void {
  touched.addEventListener('touchmove', holdPencil)
}

function holdPencil(event: Event): void {
  // Only Safari tells the type. A finger's touch is left alone: without its click, the sheet's name would keep the focus.
  const { touchType } = (event as TouchEvent).changedTouches[0] as TouchInit
  // Touches on a zoomed page are needed to zoom it back.
  if (touchType === 'stylus' && event.cancelable && !isPageZoomed()) event.preventDefault()
}
