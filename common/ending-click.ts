/**
 * A finger that has opened, pushed or carried something presses nothing as it lifts: its click would close a popover or
 * take the focus from a field. Some devices send none, so the next press or key ends the wait too.
 */
export function swallowEndingClick(): void {
  const waiting = new AbortController()
  const options = { capture: true, signal: waiting.signal }
  const swallow = (event: Event) => {
    // The page clicks too, on the link of a file that is ready.
    if (!event.isTrusted) return
    event.preventDefault()
    event.stopPropagation()
  }
  for (const type of ['mousedown', 'contextmenu', 'click']) window.addEventListener(type, swallow, options)
  for (const type of ['click', 'pointerdown', 'keydown'])
    window.addEventListener(type, () => waiting.abort(), options)
}
