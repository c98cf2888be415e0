/** What a sheet shows has changed: it is read from its beginning, also by those who hear it. */
export function beginAtTop(body: HTMLElement | null): void {
  body?.scrollTo(0, 0)
  body?.parentElement?.focus({ preventScroll: true })
}
