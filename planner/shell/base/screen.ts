/** On phones panels are sheets at the bottom edge; style sheets test the same width. */
export const isPhone = (): boolean => window.matchMedia('(max-width: 719px)').matches

/** Used with a finger. */
export const isCoarse = (): boolean => window.matchMedia('(pointer: coarse)').matches

export const prefersReducedMotion = (): boolean =>
  window.matchMedia('(prefers-reduced-motion: reduce)').matches

/** For scrolling that shows where things went; the browser itself would glide in any case. */
export const glide = (): ScrollBehavior => (prefersReducedMotion() ? 'instant' : 'smooth')

/**
 * Wide screens draw the page larger. Boxes (`getBoundingClientRect`) and pointers are measured on the screen,
 * styles and `offsetWidth` in pixels of the page: the screen's divided by this.
 */
export const pageZoom = (): number => Number(getComputedStyle(document.body).zoom) || 1
