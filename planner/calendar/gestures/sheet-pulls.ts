import { isCovered } from './covered.ts'
import { isSnapped, maxScroll } from './grid-snapping.ts'
import { fingerPull, type Pull, wheelPull } from './rules.ts'

export interface Sheet {
  readonly isOpen: boolean
  /** How far its upper edge is below that of the window. */
  top(): number
  /** `open` and `close` scroll the page as well. */
  open(): void
  close(): void
  /** Closes the sheet without scrolling, once it has been scrolled out of sight. */
  fold(): void
}

/** In pixels, for browsers that measure the turns of a wheel in lines. */
const LINE_HEIGHT = 33

/**
 * Pulling up at the end of the page, or where the month fills the window, opens the summary's sheet. Pulling down at the
 * sheet's top closes it.
 */
export function summarySheetGestures(sheet: { readonly current: Sheet }): () => void {
  const listeners = new AbortController()
  const listen = <K extends keyof WindowEventMap>(type: K, heard: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(type, heard, { passive: true, signal: listeners.signal })

  function possible(): Pull | undefined {
    if (sheet.current.isOpen) return sheet.current.top() >= -6 ? 'close' : undefined
    return window.scrollY >= maxScroll() - 6 || isSnapped() ? 'open' : undefined
  }

  function act(pull: Pull | undefined) {
    if (pull && !isCovered()) sheet.current[pull]()
  }

  const finger = fingerPull(possible)
  listen('touchstart', ({ touches }) => finger.start(touches[0]!.clientY))
  listen('touchmove', ({ touches }) => act(finger.move(touches[0]!.clientY)))

  // Not passive: else the browser scrolls first, and the turn of the wheel that reaches the page's end counts as a pull.
  const wheel = wheelPull(possible)
  window.addEventListener(
    'wheel',
    ({ deltaY, deltaMode, timeStamp, ctrlKey }) => {
      // With Ctrl the wheel zooms the page.
      if (ctrlKey) return
      act(wheel(deltaY * (deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE_HEIGHT : 1), timeStamp))
    },
    { passive: false, signal: listeners.signal },
  )

  listen('scroll', () => {
    const { isOpen, top, fold } = sheet.current
    if (isOpen && !isCovered() && top() > window.innerHeight - 24) fold()
  })
  return () => listeners.abort()
}
