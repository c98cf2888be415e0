/** For a menu that is about to close: moves a focus inside it back to the button that opened it. */
export function returnFocus(closing: HTMLElement, opener: HTMLElement | null): void {
  if (closing.contains(document.activeElement)) opener?.focus({ preventScroll: true })
}
