/**
 * Two buttons float over the library's list. The new-sheet button hides while the user scrolls down and comes back on
 * the way up. On the way up from far down, a second button leads to the top.
 */
export interface ScrollState {
  newShown: boolean
  topShown: boolean
  y: number
  /** How far the list has moved in one direction. After 10 pixels the buttons are set anew, and this is 0 again. */
  moved: number
  deepest: number
}

interface ListScroll {
  y: number
  /** How far the list can scroll, and the height that it shows. */
  range: number
  height: number
}

export const AT_TOP: ScrollState = { newShown: true, topShown: false, y: 0, moved: 0, deepest: 0 }

/**
 * At the top, and in a short list, only the new-sheet button shows. Elsewhere the buttons change once the list has moved
 * more than 10 pixels in one direction; at its very end, those that are shown stay.
 */
export function scrolled(state: ScrollState, { y, range, height }: ListScroll): ScrollState {
  const step = y - state.y
  const deepest = state.newShown ? y : Math.max(y, state.deepest)
  const next = { ...state, y, deepest }
  if (y <= 4 || range < 260) return { ...next, newShown: true, topShown: false, moved: 0 }
  const moved = (step * state.moved < 0 ? 0 : state.moved) + step
  if (Math.abs(moved) <= 10) return { ...next, moved }
  const atEnd = range - y <= 4
  if (moved > 0)
    return { ...next, moved: 0, topShown: state.topShown && atEnd, newShown: state.newShown && atEnd }
  if (deepest - y < 10) return { ...next, moved: 0 }
  return { ...next, moved: 0, newShown: true, topShown: state.topShown || (deepest > height && y > 100) }
}

/** Shows both buttons once a long list has come to rest near its end. */
export function rested(state: ScrollState, { y, range }: ListScroll): ScrollState {
  return range >= 700 && range - y <= 60 ? { ...state, newShown: true, topShown: true } : state
}
