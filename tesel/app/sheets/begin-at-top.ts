/** For new content in a sheet: scrolls to its top, and moves the focus there so that screen readers begin there too. */
export function beginAtTop(body: HTMLElement | null): void {
  body?.scrollTo(0, 0)
  body?.parentElement?.focus({ preventScroll: true })
}
