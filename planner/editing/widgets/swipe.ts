/** The rules of a swipe, in pixels and milliseconds since the finger came down. */

export type Axis = 'horizontal' | 'vertical'

/** Undecided until the finger has really moved. A finger that rested first is selecting text or scrolling, not swiping. */
export function swipeAxis(dx: number, dy: number, elapsed: number): Axis | undefined {
  if (Math.max(Math.abs(dx), Math.abs(dy)) < 9) return undefined
  return elapsed < 500 && Math.abs(dx) > 1.2 * Math.abs(dy) ? 'horizontal' : 'vertical'
}

/** How far the slides move with the finger: less if there is no further slide on that side. */
export function swipeOffset(dx: number, index: number, count: number): number {
  const isPastEnd = dx > 0 ? index === 0 : index === count - 1
  return isPastEnd ? dx * 0.28 : dx
}

/** A long pull or a quick flick goes one slide on or back. */
export function swipeStep(dx: number, width: number, elapsed: number): number {
  const counts = Math.abs(dx) > 0.22 * (width || 300) || (Math.abs(dx) > 40 && elapsed < 280)
  return counts ? -Math.sign(dx) : 0
}
