import { type KeyboardEvent, type RefObject, useEffect, useState } from 'react'

/** A layer takes the focus when it opens and gives it back when it goes. */
export function useFocusScope(layer: RefObject<HTMLElement | null>): void {
  // Asked while the layer is being rendered: a field in it may take the focus before any effect runs.
  const [before] = useState(() => document.activeElement as HTMLElement | null)
  useEffect(() => {
    const panel = layer.current
    if (panel && !panel.contains(document.activeElement)) panel.focus({ preventScroll: true })
    return () => {
      const lost = !document.activeElement || document.activeElement === document.body
      if (lost && before?.isConnected) before.focus({ preventScroll: true })
    }
  }, [layer, before])
}

/** Tab goes round inside the layer, never to what lies behind it. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const layer = event.currentTarget
  const stops = [...layer.querySelectorAll<HTMLElement>(TAB_STOPS)].filter(
    stop => stop.tabIndex >= 0 && !stop.matches(':disabled') && stop.getClientRects().length > 0,
  )
  const [end, start] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  const focused = document.activeElement
  if (focused !== end && !(event.shiftKey && focused === layer) && stops.length) return
  event.preventDefault()
  start?.focus()
}

const TAB_STOPS = 'a[href], button, input, select, textarea, summary, [tabindex]'
