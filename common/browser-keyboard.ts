import { followVisiblePart, isEnlarged } from './page-zoom.ts'

declare global {
  interface Navigator {
    /** In Chromium only. */
    readonly virtualKeyboard?: EventTarget & { overlaysContent: boolean; readonly boundingRect: DOMRect }
  }
}

/** A keyboard takes at least this much; the browser's own bars take less. */
const KEYBOARD_HEIGHT = 120

/**
 * Most browsers lay the on-screen keyboard over the page instead of making the page smaller. This calls `tell` with the
 * height of the covered part whenever that changes. To show the field that has the focus, such browsers may also push the
 * page up, with all that is fixed to the window: `--pushed` on the page's root says how far.
 */
export function followBrowserKeyboard(tell: (height: number) => void): void {
  const keyboard = navigator.virtualKeyboard
  let told = 0
  const follow = (view: VisualViewport) => {
    const pushed = isEnlarged(view) ? 0 : view.offsetTop
    document.documentElement.style.setProperty('--pushed', `${pushed}px`)
    const { innerWidth, innerHeight } = top!
    // Where the page is pushed up beyond its end, Safari's `innerHeight` lacks that part of the window.
    const windowHeight = pushed
      ? Math.max(innerHeight, top!.document.documentElement.clientHeight)
      : innerHeight
    const covered = keyboard?.overlaysContent
      ? keyboard.boundingRect.height
      : // Zooming in also makes the page's visible part lower, but narrower by the same factor.
        windowHeight - (view.height * innerWidth) / view.width
    const height = covered > KEYBOARD_HEIGHT ? Math.round(covered) : 0
    if (height !== told) tell(height)
    told = height
  }
  followVisiblePart(follow)

  // In full screen, Android's keyboard covers the page without changing its visible part. `virtualKeyboard` still tells its
  // height, but not in a frame: there the planner passes it on.
  if (!keyboard || window !== top) return
  const followAgain = () => follow(window.visualViewport!)
  keyboard.addEventListener('geometrychange', followAgain)
  document.addEventListener('fullscreenchange', () => {
    keyboard.overlaysContent = !!document.fullscreenElement
    followAgain()
  })
}
