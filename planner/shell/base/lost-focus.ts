/** How each thing that left the page lay in it. */
const leavings = new WeakMap<Node, MutationRecord>()

/** When what has the focus leaves the page, the place where it lay gets it: Tab and screen readers go on from there. */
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
    // Later: so do layers that give the focus back, and new screens.
    setTimeout(focusBeside, 50, focused)
    focused = null
  }).observe(document.body, { childList: true, subtree: true })
}

/** Goes on beside something that has left the page, unless something else has the focus by now. */
export function focusBeside(gone: Element): void {
  if (!document.activeElement || document.activeElement === document.body) goOnFrom(placeOf(gone))
}

/** The next press of Tab leads on from there, or into it, and screen readers say what it is. */
export function goOnFrom(place: HTMLElement | null | undefined): void {
  if (place && !place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
  }
  place?.focus({ preventScroll: true })
}

/** What lay beside it, else what it lay in. Layers lay in nothing. */
function placeOf(gone: Element): HTMLElement | undefined {
  let at: Node | undefined = gone
  while (at && at !== document.body) {
    const left: MutationRecord | undefined = at.parentNode ? undefined : leavings.get(at)
    for (const near of left ? [left.nextSibling, left.previousSibling] : [at]) {
      const place = near instanceof HTMLElement && near.matches('body > * *') && quietPart(near)
      if (place) return place
    }
    at = at.parentNode ?? left?.target
  }
}

/**
 * Where no key does anything: a press that was meant to scroll on must not delete the next thing, too. It begins on the
 * screen, since Tab leads to its beginning.
 */
function quietPart(place: HTMLElement): HTMLElement | undefined {
  // A card that Enter opens has its name in it.
  return [place, ...place.children].find(
    (part): part is HTMLElement =>
      part instanceof HTMLElement &&
      part.tabIndex < 0 &&
      !part.closest('button, a, [role=button]') &&
      part.checkVisibility() &&
      part.getBoundingClientRect().top >= 0 &&
      !!part.textContent,
  )
}
