/** How each thing that left the page lay in it. */
const leavings = new WeakMap<Node, MutationRecord>()

/** When what has the focus leaves the page, its neighbour gets it: Tab and screen readers go on from there. */
export function followLostFocus(): void {
  let focused: Element | null = null
  document.addEventListener('focusin', event => {
    focused = event.target as Element
  })
  // A browser may tell of a removal as it does of a press beside the field: only the latter leaves it in the page.
  document.addEventListener('focusout', ({ target }) =>
    queueMicrotask(() => {
      if (focused === target && focused?.isConnected) focused = null
    }),
  )
  new MutationObserver(records => {
    for (const record of records) for (const node of record.removedNodes) leavings.set(node, record)
    if (!focused || focused.isConnected) return
    const gone = focused
    focused = null
    // Layers have places of their own to go on from, and what is still being typed must press no button.
    if (gone.closest('[tabindex="-1"], input, textarea')) return
    // Later: so do new screens.
    setTimeout(() => focusBeside(gone), 50)
  }).observe(document.body, { childList: true, subtree: true })
}

/** Goes on beside something that has left the page, unless something else has the focus by now. */
export function focusBeside(gone: Element): void {
  if (!document.activeElement || document.activeElement === document.body) goOnFrom(neighbourOf(gone))
}

/** The next press of Tab leads on from there, or into it, and screen readers say its name. */
export function goOnFrom(place: HTMLElement | null): void {
  if (place && place.tabIndex < 0 && !place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
  }
  place?.focus({ preventScroll: true })
}

/** The nearest place to go on from, looking beside each thing that it lay in. */
function neighbourOf(gone: Element): HTMLElement | null {
  let at: Node | null = gone
  while (at && at !== document.body) {
    if (at instanceof HTMLElement && at.isConnected && at.matches('main, [tabindex]')) return at
    const place: Node | MutationRecord | undefined = at.parentNode ? at : leavings.get(at)
    for (const beside of [place?.nextSibling, place?.previousSibling]) {
      const stop = beside instanceof Element && beside.isConnected && firstStop(beside)
      if (stop) return stop
    }
    at = at.parentNode ?? leavings.get(at)?.target ?? null
  }
  return null
}

/** No fields: on a phone they would bring up the keyboard. */
const STOPS = 'button:enabled, a[href], [tabindex="0"]'

function firstStop(place: Element): HTMLElement | undefined {
  return [place, ...place.querySelectorAll(STOPS)].find(
    (stop): stop is HTMLElement => stop.matches(STOPS) && stop.getClientRects().length > 0,
  )
}
