/**
 * Sets the class `zoomed` on the page's root while the page, or the one around this frame, is zoomed in with two fingers.
 * Elements that handle touches themselves, like the board, then leave them to the browser, which needs them to zoom back.
 */
export function followPageZoom(): void {
  let view: VisualViewport
  try {
    view = top!.visualViewport!
  } catch {
    // The page around this frame belongs to another site.
    return
  }
  // Two fingers may leave the page a hair larger without anybody noticing: that is no zoom.
  const follow = () => document.documentElement.classList.toggle('zoomed', view.scale > 1.1)
  const listen = () => {
    follow()
    view.addEventListener('resize', follow)
  }
  // Not only at `pageshow`: when the network doesn't answer, the page is in use long before that.
  listen()
  window.addEventListener('pageshow', listen)
  window.addEventListener('pagehide', () => view.removeEventListener('resize', follow))
}

export const isPageZoomed = (): boolean => document.documentElement.classList.contains('zoomed')
