/** Whether the window is as narrow as a phone's: panels then open at the bottom edge. Style sheets test the same width. */
export const isPhone = (): boolean => window.matchMedia('(max-width: 719px)').matches

/** Whether the device is used with a finger. */
export const isCoarse = (): boolean => window.matchMedia('(pointer: coarse)').matches

export const prefersReducedMotion = (): boolean =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches

/** For scrolling that shows where things went. Some browsers would ignore that the user prefers reduced motion. */
export const glide = (): ScrollBehavior => (prefersReducedMotion() ? 'instant' : 'smooth')

/**
 * Wide screens draw the page larger. Boxes (`getBoundingClientRect`) and pointers are measured in pixels of the screen,
 * styles and `offsetWidth` in pixels of the page. Divide a length on the screen by this zoom to get the one on the page.
 */
export const pageZoom = (): number => Number(getComputedStyle(document.body).zoom) || 1

/**
 * Some engines measure boxes in pixels of the zoomed page, but pointers in pixels of the screen: menus would open away
 * from their buttons, and what is dropped would land elsewhere. Others don't enlarge lengths given in parts of the window, as
 * `--screen-height` is: dialogs would have less room than there is. In both, the page is not zoomed.
 */
export function zoomOnlyWhereMeasured(): void {
  const probe = document.createElement('div')
  // Calculated, as `--screen-height` is: some of these engines do enlarge a plain `10vw`.
  probe.style.cssText = 'position: absolute; width: calc(10vw); zoom: 2'
  document.body.append(probe)
  const { width } = probe.getBoundingClientRect()
  probe.remove()
  const root = document.documentElement
  if (width < 0.15 * root.clientWidth) root.style.setProperty('--zoom', '1')
}
