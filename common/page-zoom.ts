/**
 * While two fingers have zoomed the page, or the one around this frame, its root has the class `zoomed`. What keeps touches
 * for itself then leaves the browser those that move the page and zoom it back: a stage may be all that is in sight.
 */
export function followPageZoom(): void {
  let view: VisualViewport
  try {
    view = top!.visualViewport!
  } catch {
    // Another site's page lies around this one.
    return
  }
  // Fingers also leave it a hair larger, and nobody notices.
  const follow = () => document.documentElement.classList.toggle('zoomed', view.scale > 1.1)
  const listen = () => {
    follow()
    view.addEventListener('resize', follow)
  }
  // On a silent line the page is in use long before it counts as loaded.
  listen()
  window.addEventListener('pageshow', listen)
  window.addEventListener('pagehide', () => view.removeEventListener('resize', follow))
}

export const isPageZoomed = (): boolean => document.documentElement.classList.contains('zoomed')
