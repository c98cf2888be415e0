import { type RefObject, useEffect } from 'react'

/** Where on the screen reading begins: a little below the bar, clear of the gaps between two exercises. */
const READING_LINE = 96

/** When the phone turns, all exercises change their height. The one that was being read stays where it is. */
export function useKeptPlace(page: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let width = window.innerWidth
    let scrolledTo = 0
    let read: { element: Element; share: number } | undefined

    function remember() {
      if (window.innerWidth !== width || window.scrollY === scrolledTo) return
      const element = document
        .elementsFromPoint(width / 4, READING_LINE)
        .find(element => page.current!.contains(element))
      if (!element) return
      const { top, height } = element.getBoundingClientRect()
      read = { element, share: (READING_LINE - top) / height }
    }

    function restore() {
      if (window.innerWidth === width) return
      width = window.innerWidth
      if (!read?.element.isConnected) return
      const { top, height } = read.element.getBoundingClientRect()
      window.scrollBy({ top: top + read.share * height - READING_LINE, behavior: 'instant' })
      scrolledTo = window.scrollY
    }

    const listening = new AbortController()
    window.addEventListener('scroll', remember, { signal: listening.signal, passive: true })
    window.addEventListener('resize', restore, { signal: listening.signal })
    return () => listening.abort()
  }, [page])
}
