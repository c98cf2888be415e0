/**
 * A held Enter counts once, except in a text of several lines where it was pressed. Otherwise the Enter that opens a
 * question would also answer it, and delete what nobody meant to delete, and one that adds a text would fill it with empty
 * lines. Installed once, for the whole page.
 */
export function ignoreHeldEnter(): void {
  let pressedIn: EventTarget | null = null
  const hear = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return
    const { target } = event
    if (!event.repeat) pressedIn = target
    else if (target !== pressedIn || !(target instanceof HTMLTextAreaElement)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  window.addEventListener('keydown', hear, true)
}
