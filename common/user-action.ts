/**
 * Calls `acted` for each press that browsers count as an action of the user. "Back" skips history entries that a page has
 * added before the first such press: in Safari for good, elsewhere until the next press.
 */
export function onUserAction(acted: () => void, signal: AbortSignal): void {
  const heard = (event: Event) => {
    const isEscape = (event as KeyboardEvent).key === 'Escape'
    if (!isEscape && navigator.userActivation.isActive) acted()
  }
  // Not only `click`: a drag or a long press ends without one.
  for (const press of ['pointerup', 'click', 'keydown'])
    window.addEventListener(press, heard, { capture: true, signal })
}
