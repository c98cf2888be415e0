/**
 * A held Enter counts once, except in a text of several lines where it was pressed. Otherwise the button that opens a question
 * would at once be followed by the answer, which deletes what nobody meant to delete, and a button that adds a text would fill
 * it with empty lines. Installed once, for the whole page.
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
