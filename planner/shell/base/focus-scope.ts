import { type RefObject, useEffect, useState } from 'react'
import { focusBeside } from './lost-focus.ts'

/** For each layer, the element that had the focus before the layer opened. It gets the focus back when the layer closes. */
const focusedBefore = new WeakMap<Element, Element | null>()

/** A layer takes the focus when it opens, and gives it back when it closes. */
export function useFocusScope(layer: RefObject<HTMLElement | null>): void {
  // Read while the layer is being rendered, as a field in it may take the focus before any effect runs.
  const [before] = useState(() => document.activeElement)
  useEffect(() => {
    const panel = layer.current!
    focusedBefore.set(panel, before)
    if (!panel.contains(document.activeElement)) panel.focus({ preventScroll: true })
    // Not at once: otherwise the key press that closed the layer would also press the button that gets the focus.
    return () => void setTimeout(() => giveBack(before))
  }, [layer, before])
}

function giveBack(before: Element | null) {
  if (document.activeElement && document.activeElement !== document.body) return
  // `before` may have been in another layer that has closed, too. Then what had the focus before that layer gets it.
  let target = before
  while (target && !target.isConnected) {
    const opener = focusedBefore.get(target.closest('[tabindex="-1"]')!)
    if (!opener) return focusBeside(target)
    target = opener
  }
  ;(target as HTMLElement | null)?.focus({ preventScroll: true })
}
