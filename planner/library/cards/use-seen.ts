import { type RefObject, useEffect, useState } from 'react'

const waiting = new WeakMap<Element, () => void>()
let observer: IntersectionObserver | undefined

/** Turns true, for good, when an element first comes within a screen and a half of the window, or with `atOnce`. */
export function useSeen(element: RefObject<Element | null>, atOnce: boolean): boolean {
  const [seen, setSeen] = useState(atOnce)
  if (atOnce && !seen) setSeen(true)
  useEffect(() => {
    if (seen) return
    const target = element.current!
    observer ??= new IntersectionObserver(reveal, { rootMargin: '150% 0px' })
    waiting.set(target, () => setSeen(true))
    observer.observe(target)
    return () => observer?.unobserve(target)
  }, [element, seen])
  return seen
}

function reveal(entries: readonly IntersectionObserverEntry[]) {
  for (const { isIntersecting, target } of entries) if (isIntersecting) waiting.get(target)?.()
}
