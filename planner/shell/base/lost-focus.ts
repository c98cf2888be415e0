/** What lay around whatever has had the focus, the nearest first. */
const surroundings = new WeakMap<Element, readonly HTMLElement[]>()

/** When what had the focus leaves the page, the place where it lay gets it: Tab and screen readers go on from there. */
export function followLostFocus(): void {
  let focused: Element | undefined
  const noteSurroundings = ({ target }: Event) => {
    focused = target as Element
    surroundings.set(focused, placesAround(focused))
  }
  document.addEventListener('focusin', noteSurroundings)
  // By the time of the key that takes it away, a list may have been drawn anew.
  document.addEventListener('keydown', noteSurroundings, { capture: true })
  new MutationObserver(() => {
    if (!focused || focused.isConnected) return
    // Later: so do layers that give the focus back, and new screens.
    setTimeout(focusBeside, 50, focused)
    focused = undefined
  }).observe(document.body, { childList: true, subtree: true })
}

/** Layers lie in nothing. */
function placesAround(element: Element): readonly HTMLElement[] {
  const parent = element.parentElement
  if (!parent || parent === document.body) return []
  const siblings = [element.nextElementSibling, element.previousElementSibling].filter(place => !!place)
  return [...(siblings as HTMLElement[]), parent, ...placesAround(parent)]
}

/** Goes on beside something that has left the page, unless something else has the focus by now. */
export function focusBeside(gone: Element): void {
  if (document.activeElement && document.activeElement !== document.body) return
  // A card that Enter opens has its name in it.
  const places = surroundings.get(gone)?.flatMap(place => [place, ...place.children] as HTMLElement[])
  goOnFrom(places?.find(isQuiet))
}

/**
 * Whether no key does anything there: a press that was meant to scroll on must not delete the next thing, too. It begins on
 * the screen, since Tab leads to its beginning.
 */
function isQuiet(place: HTMLElement): boolean {
  return (
    place.tabIndex < 0 &&
    !place.closest('button, a, [role=button]') &&
    place.checkVisibility() &&
    place.getBoundingClientRect().top >= 0 &&
    !!place.textContent
  )
}

/** The next press of Tab leads on from there, or into it, and screen readers say what it is. */
export function goOnFrom(place: HTMLElement | null | undefined): void {
  if (place && !place.hasAttribute('tabindex')) {
    place.tabIndex = -1
    place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
  }
  place?.focus({ preventScroll: true })
}
