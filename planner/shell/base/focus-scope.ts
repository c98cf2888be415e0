import { type RefObject, useEffect, useState } from 'react'
import { focusBeside } from './lost-focus.ts'

/** Where each layer gives the focus back to: what had it before. */
const returns = new WeakMap<Element, Element | null>()

/** A layer takes the focus when it opens and gives it back when it goes. */
export function useFocusScope(layer: RefObject<HTMLElement | null>): void {
  // Asked while the layer is being rendered: a field in it may take the focus before any effect runs.
  const [before] = useState(() => document.activeElement)
  useEffect(() => {
    const panel = layer.current!
    returns.set(panel, before)
    if (!panel.contains(document.activeElement)) panel.focus({ preventScroll: true })
    // Later: the key press that closed the layer would otherwise press what gets the focus.
    return () => void setTimeout(() => giveBack(before))
  }, [layer, before])
}

function giveBack(before: Element | null) {
  if (document.activeElement && document.activeElement !== document.body) return
  // What had the focus may have gone with a layer of its own, from which this one was opened.
  let target = before
  while (target && !target.isConnected) {
    const opener = returns.get(target.closest('[tabindex="-1"]')!)
    if (!opener) return focusBeside(target)
    target = opener
  }
  ;(target as HTMLElement | null)?.focus({ preventScroll: true })
}
