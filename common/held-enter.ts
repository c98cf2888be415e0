/**
 * Ignores the repetitions of a held Enter, except in the multi-line field where it was pressed. Otherwise the Enter that
 * opens a dialog could also confirm it, and delete what nobody meant to delete; one that adds such a field would fill it
 * with empty lines. Installed once, for the whole page.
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
