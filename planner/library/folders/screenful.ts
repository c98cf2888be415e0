import { useEffect, useState } from 'react'

/** What lies beyond the screen is rendered once nothing has been typed for this long. */
export const TYPING_PAUSE_MS = 300

/** About as many cards as the window shows, in any layout. */
export function screenfulOfCards(): number {
  return Math.max(8, Math.ceil((window.innerWidth * window.innerHeight) / 70_000))
}

/** At first returns only as many cards of a row as the window can show, and a moment later all of them. */
export function useScreenfulFirst<T>(cards: readonly T[]): readonly T[] {
  const [limit, setLimit] = useState(screenfulOfCards)
  useEffect(() => {
    const timer = setTimeout(setLimit, TYPING_PAUSE_MS, Number.POSITIVE_INFINITY)
    return () => clearTimeout(timer)
  }, [])
  return cards.slice(0, limit)
}
