import { useEffect } from 'react'
import { patchCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { glide } from '../base/screen.ts'

/** What a search found, the most exact first: a session, its slot, its day, its month. */
const MARKS = ['.cbus-t', '.cbus-s', '.cbus', '.cbus-m']
const FIRST_ACTIONS = ['pointerdown', 'wheel', 'touchmove', 'keydown', 'scroll']

/** Scrolls to what a search has found in the calendar. Whatever the user does next ends its highlight. */
export function useCalendarHighlight(): void {
  const found = useCalendarStore(state => state.hl)
  const isThere = useCalendarStore(({ hl, cd, cv }) => hl?.cd === cd && hl.cv === cv)

  useEffect(() => {
    if (!found) return
    const end = () => patchCalendarStore({ hl: undefined })
    if (!isThere) return end()
    const actions = new AbortController()
    const showing = setTimeout(() => {
      const mark = MARKS.map(selector => document.querySelector(selector)).find(Boolean)
      mark?.scrollIntoView({ behavior: glide(), block: 'center' })
    }, 150)
    // Not at once: the page is still scrolling to the mark, which would count as an action.
    const arming = setTimeout(() => {
      for (const type of FIRST_ACTIONS)
        window.addEventListener(type, end, { capture: true, passive: true, signal: actions.signal })
    }, 1300)
    return () => {
      clearTimeout(showing)
      clearTimeout(arming)
      actions.abort()
    }
  }, [found, isThere])
}
