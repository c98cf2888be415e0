import { type RefObject, useEffect } from 'react'

/** Where on the screen reading begins: a little below the bar, clear of the gaps between two exercises. */
const READING_LINE = 96

/** When the phone turns, all exercises change their height. The one that was being read stays where it is. */
export function useKeptPlace(page: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let width = window.innerWidth
    let scrolledTo: number | undefined
    /** From the innermost element outwards. */
    let read: { element: Element; share: number }[] = []

    function remember() {
      if (window.innerWidth !== width || window.scrollY === scrolledTo) return
      const elements = document
        .elementsFromPoint(width / 4, READING_LINE)
        .filter(element => page.current!.contains(element))
      // An exercise that begins further down and reaches the middle is what is read, not the end of the one above it.
      const main = document.elementFromPoint(width / 4, window.innerHeight / 2)?.closest('.block')
      if (main && main.getBoundingClientRect().top > READING_LINE) elements.unshift(main)
      if (!elements.length) return
      read = elements.map(element => {
        const { top, height } = element.getBoundingClientRect()
        return { element, share: (READING_LINE - top) / height }
      })
    }

    function restore() {
      if (window.innerWidth === width) return
      width = window.innerWidth
      // What was read may be folded by now, or in steps: then what it was in stays.
      const kept = read.find(({ element }) => element.getClientRects().length > 0)
      if (!kept) return
      const { top, height } = kept.element.getBoundingClientRect()
      window.scrollBy({ top: top + kept.share * height - READING_LINE, behavior: 'instant' })
      scrolledTo = window.scrollY
    }

    const listening = new AbortController()
    window.addEventListener('scroll', remember, { signal: listening.signal, passive: true })
    window.addEventListener('resize', restore, { signal: listening.signal })
    return () => listening.abort()
  }, [page])
}
