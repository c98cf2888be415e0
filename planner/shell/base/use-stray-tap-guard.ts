import { useEffect } from 'react'

/**
 * Drops the second half of a double tap when the first took away what was tapped: it would press whatever has come in
 * its place, such as the "Sí" of a question that nobody has read.
 */
export function useStrayTapGuard(): void {
  useEffect(() => {
    let tapped: Node | undefined
    const click = (event: MouseEvent) => {
      if (event.detail > 1 && tapped && !tapped.isConnected) drop(event)
      else tapped = event.target as Node
    }
    window.addEventListener('click', click, true)
    return () => window.removeEventListener('click', click, true)
  }, [])
}

/** The same, once, for a dialog or view that has just gone: the second tap would also focus a field below it. */
export function dropStrayTap(): void {
  const listening = new AbortController()
  const hear = (event: MouseEvent) => {
    if (event.detail > 1) drop(event)
    if (event.detail < 2 || event.type === 'dblclick') listening.abort()
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const)
    window.addEventListener(type, hear, { capture: true, signal: listening.signal })
}

function drop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}
