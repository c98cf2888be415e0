import { useEffect } from 'react'

/**
 * Drops the second half of a double tap when the first took away what was tapped: it would press whatever has come in
 * its place, such as the "Sí" of a question that nobody has read.
 */
export function useStrayTapGuard(): void {
  useEffect(() => {
    let tapped: Node | undefined
    const click = (event: MouseEvent) => {
      if (event.detail > 1 && tapped && !tapped.isConnected) {
        event.preventDefault()
        event.stopImmediatePropagation()
      } else tapped = event.target as Node
    }
    window.addEventListener('click', click, true)
    return () => window.removeEventListener('click', click, true)
  }, [])
}
