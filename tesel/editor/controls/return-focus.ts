/** Call this before a menu closes: if the focus is inside the menu, it returns to the button that opened the menu. */
export function returnFocus(closing: HTMLElement, opener: HTMLElement | null): void {
  if (closing.contains(document.activeElement)) opener?.focus({ preventScroll: true })
}
