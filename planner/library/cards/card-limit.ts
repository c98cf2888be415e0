import { createContext, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { onLengthAsked } from '../../shell/views/page-length.ts'
import { screenfulOfCards, TYPING_PAUSE_MS } from '../folders/screenful.ts'

/** How many of a list's cards are on the page, counted from its top. */
export const CardLimit = createContext(Number.POSITIVE_INFINITY)

const CARDS_PER_STEP = 40
const SCREENS_AHEAD = 4

/**
 * How many of a list's `total` cards are rendered. More are added as the end of the page comes near, so that even a very
 * long list opens, scrolls and closes quickly. After a keystroke in the search it is one screenful.
 */
export function useCardLimit(words: readonly string[], total: number): number {
  const query = words.join(' ')
  const [state, setState] = useState({ query, limit: CARDS_PER_STEP, wait: 0 })
  if (state.query !== query) setState({ query, limit: screenfulOfCards(), wait: TYPING_PAUSE_MS })

  // Shows each new search from its top: otherwise the page would stay at the end of the shortened list.
  const shownQuery = useRef(query)
  useLayoutEffect(() => {
    if (shownQuery.current !== query) window.scrollTo({ top: 0, behavior: 'instant' })
    shownQuery.current = query
  }, [query])

  useLayoutEffect(
    () =>
      onLengthAsked(pixels => {
        const needed = Math.ceil(pixels / window.innerHeight + SCREENS_AHEAD) * screenfulOfCards()
        setState(now => (needed > now.limit ? { ...now, limit: needed } : now))
      }),
    [],
  )

  useEffect(() => {
    if (state.limit >= total) return
    const grow = () => {
      if (isEndNear())
        setState(now => (now === state ? { ...now, limit: now.limit + CARDS_PER_STEP, wait: 0 } : now))
    }
    const timer = setTimeout(grow, state.wait)
    window.addEventListener('scroll', grow, { passive: true })
    return () => {
      clearTimeout(timer)
      window.removeEventListener('scroll', grow)
    }
  }, [state, total])
  return state.limit
}

function isEndNear(): boolean {
  return document.documentElement.scrollHeight - window.scrollY < (1 + SCREENS_AHEAD) * window.innerHeight
}
