/**
 * Calls back each time that the user presses something in the page, as browsers see it. Back passes over entries of the
 * history that a page has added before: in Safari for good, elsewhere until the next touch.
 */
export function onTouch(touched: () => void, signal: AbortSignal): void {
  const heard = (event: Event) => {
    const isEscape = (event as KeyboardEvent).key === 'Escape'
    if (!isEscape && navigator.userActivation.isActive) touched()
  }
  // A drag and a long press end without a click.
  for (const press of ['pointerup', 'click', 'keydown'])
    window.addEventListener(press, heard, { capture: true, signal })
}
