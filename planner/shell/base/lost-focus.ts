/** What lay around each element that has had the focus, the nearest first. */
const surroundings = new WeakMap<Element, readonly HTMLElement[]>()

/** When the focused element is removed, one beside it gets the focus, so that Tab and screen readers go on from there. */
export function followLostFocus(): void {
  let focused: Element | undefined
  const noteSurroundings = ({ target }: Event) => {
    focused = target as Element
    surroundings.set(focused, placesAround(focused))
  }
  document.addEventListener('focusin', noteSurroundings)
  // Again at each key, which may remove the element: its neighbours may have changed since it got the focus.
  document.addEventListener('keydown', noteSurroundings, { capture: true })
  new MutationObserver(() => {
    if (!focused || focused.isConnected) return
    // Wait a moment, since layers that close and screens that open set the focus themselves.
    setTimeout(focusBeside, 50, focused)
    focused = undefined
  }).observe(document.body, { childList: true, subtree: true })
}

/** The element's neighbours and parents, the nearest first; none for a layer, which lies in the body itself. */
function placesAround(element: Element): readonly HTMLElement[] {
  const parent = element.parentElement
  if (!parent || parent === document.body) return []
  const siblings = [element.nextElementSibling, element.previousElementSibling].filter(place => !!place)
  return [...(siblings as HTMLElement[]), parent, ...placesAround(parent)]
}

/** Moves the focus beside an element that was removed, unless another one has the focus by now. */
export function focusBeside(gone: Element): void {
  if (document.activeElement && document.activeElement !== document.body) return
  // With their children: a card that Enter opens must not get the focus, but the name in it may.
  const places = surroundings.get(gone)?.flatMap(place => [place, ...place.children] as HTMLElement[])
  moveFocusTo(places?.find(isQuiet))
}

/**
 * Whether keys do nothing while this element has the focus: a key press meant for scrolling must not delete the next item.
 * The element's beginning must be on the screen, since Tab continues from there.
 */
function isQuiet(place: HTMLElement): boolean {
  return (
    place.tabIndex < 0 &&
    !place.closest('button, a, [role=button]') &&
    place.getClientRects().length > 0 &&
    place.getBoundingClientRect().top >= 0 &&
    !!place.textContent
  )
}

/** Focuses any element, even a heading: screen readers read it out, and the next Tab continues from there. */
export function moveFocusTo(place: HTMLElement | null | undefined): void {
  if (place && !place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
  }
  place?.focus({ preventScroll: true })
}
