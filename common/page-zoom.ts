/**
 * Sets the class `zoomed` on the page's root while the page, or the one around this frame, is zoomed in with two fingers.
 * Elements that handle touches themselves, like the board, then leave them to the browser, which needs them to zoom back.
 */
export function followPageZoom(): void {
  followVisiblePart(view => document.documentElement.classList.toggle('zoomed', isEnlarged(view)))
}

export const isPageZoomed = (): boolean => document.documentElement.classList.contains('zoomed')

/** Two fingers may leave the page a hair larger without anybody noticing: that is no zoom. */
export const isEnlarged = (view: VisualViewport): boolean => view.scale > 1.1

/** Longer than a keyboard takes to open or close. */
const KEYBOARD_MOVES_MS = 500

/**
 * Calls `follow` now and whenever another part of the page is in sight: after zooming, and while a keyboard opens or closes.
 * In a frame, that is a part of the page around it.
 */
export function followVisiblePart(follow: (view: VisualViewport) => void): void {
  let view: VisualViewport
  try {
    view = top!.visualViewport!
  } catch {
    // The page around this frame belongs to another site.
    return
  }
  const notice = () => follow(view)
  // Not only at `pageshow`: when the network doesn't answer, the page is in use long before that.
  const listen = () => {
    notice()
    view.addEventListener('resize', notice)
    view.addEventListener('scroll', notice)
  }
  listen()
  // On an iPhone's home screen, keyboards may open and close without any event of the view, also while another app is in front.
  for (const type of ['focusin', 'focusout', 'visibilitychange'])
    document.addEventListener(type, () => setTimeout(notice, KEYBOARD_MOVES_MS))
  window.addEventListener('pageshow', listen)
  window.addEventListener('pagehide', () => {
    view.removeEventListener('resize', notice)
    view.removeEventListener('scroll', notice)
  })
}
