import { useEffect } from 'react'
import { READING_LINE, whatIsRead } from '../widgets/reading-position.ts'

/** When the phone turns, all exercises change their height. The one that was being read stays where it is. */
export function useKeptReadingPosition(): void {
  useEffect(() => {
    let width = window.innerWidth
    let scrolledTo: number | undefined
    /** What was being read, from the innermost element outwards; `share` is how much of it lay above the reading line. */
    let read: { element: Element; share: number }[] = []

    function remember() {
      // Turning the phone also scrolls the page: first the browser does that, then `restore`. Neither changes what is read.
      if (window.innerWidth !== width || window.scrollY === scrolledTo) return
      const elements = whatIsRead()
      if (!elements.length) return
      // An exercise that begins further down and reaches the middle is what is read, not the end of the one above it.
      const main = document.elementFromPoint(window.innerWidth / 4, window.innerHeight / 2)?.closest('.block')
      if (main && main.getBoundingClientRect().top > READING_LINE) elements.unshift(main)
      read = elements.map(element => {
        const { top, height } = element.getBoundingClientRect()
        return { element, share: (READING_LINE - top) / height }
      })
    }

    function restore() {
      if (window.innerWidth === width) return
      width = window.innerWidth
      // What was read may be folded by now, or turned into steps: then the element around it stays in its place.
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
  }, [])
}
