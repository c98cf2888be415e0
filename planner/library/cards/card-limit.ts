import { createContext, useEffect, useState } from 'react'

/** How many of a list's cards are on the page, counted from its top. */
export const CardLimit = createContext(Number.POSITIVE_INFINITY)

const TYPING_PAUSE_MS = 300
const CARDS_PER_STEP = 100

/** About as many cards as the window shows, in any layout. */
export function screenfulOfCards(): number {
  return Math.max(8, Math.ceil((window.innerWidth * window.innerHeight) / 70_000))
}

/**
 * A key in the search pays for one screenful. The rest of at most `total` cards follows once the typing pauses, in
 * steps short enough for the next key to get through.
 */
export function useCardLimit(words: readonly string[], total: number): number {
  const query = words.join(' ')
  const [state, setState] = useState({ query, limit: Number.POSITIVE_INFINITY, wait: 0 })
  if (state.query !== query) setState({ query, limit: screenfulOfCards(), wait: TYPING_PAUSE_MS })
  useEffect(() => {
    if (state.limit === Number.POSITIVE_INFINITY) return
    const more = state.limit + CARDS_PER_STEP
    const next = { query: state.query, limit: more < total ? more : Number.POSITIVE_INFINITY, wait: 0 }
    const timer = setTimeout(setState, state.wait, next)
    return () => clearTimeout(timer)
  }, [state, total])
  return state.limit
}
