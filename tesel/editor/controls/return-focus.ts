/** Whoever chose by key in something that closes goes on from the button that opened it. */
export function returnFocus(closing: HTMLElement, opener: HTMLElement | null): void {
  if (closing.contains(document.activeElement)) opener?.focus({ preventScroll: true })
}
