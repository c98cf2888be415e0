/**
 * A held Enter counts once, except in a text of several lines. Otherwise the button that opens a question would at once
 * be followed by the answer, which deletes what nobody meant to delete. Installed once, for the whole page.
 */
export function ignoreHeldEnter(): void {
  const hear = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !event.repeat || event.target instanceof HTMLTextAreaElement) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  window.addEventListener('keydown', hear, true)
}
