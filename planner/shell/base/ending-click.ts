/**
 * By the time the finger lifts, what a long press opened lies under it: its click would close a popover or take the
 * focus from a field. Some devices send none, so the next press or key ends the wait too.
 */
export function swallowEndingClick(): void {
  const waiting = new AbortController()
  const options = { capture: true, signal: waiting.signal }
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  for (const type of ['mousedown', 'contextmenu', 'click']) window.addEventListener(type, swallow, options)
  for (const type of ['click', 'pointerdown', 'keydown'])
    window.addEventListener(type, () => waiting.abort(), options)
}
