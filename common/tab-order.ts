/** What the key events of React and of the browser have in common. */
type KeyPress = Pick<
  KeyboardEvent,
  'key' | 'shiftKey' | 'currentTarget' | 'defaultPrevented' | 'preventDefault'
>

/** Keeps the focus inside the dialog or panel that listens: after its last control, Tab goes on to its first. */
export function keepTabInside(event: KeyPress): void {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const layer = event.currentTarget as HTMLElement
  const stops = [...layer.querySelectorAll<HTMLElement>(TAB_STOPS)].filter(
    stop => stop.tabIndex >= 0 && !stop.matches(':disabled') && stop.getClientRects().length > 0,
  )
  const [end, start] = event.shiftKey ? [stops[0], stops.at(-1)] : [stops.at(-1), stops[0]]
  const focused = document.activeElement
  if (focused !== end && !(event.shiftKey && focused === layer) && stops.length) return
  event.preventDefault()
  start?.focus()
}

const TAB_STOPS = 'a[href], button, input, select, textarea, summary, [tabindex]'
