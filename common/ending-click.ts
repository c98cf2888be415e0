/**
 * Swallows the click that ends a long press, a swipe or a drag: it would close a popover or take the focus from a field.
 * Some devices send no such click, so the next press or key ends the wait, too.
 */
export function swallowEndingClick(): void {
  const waiting = new AbortController()
  const options = { capture: true, signal: waiting.signal }
  const swallow = (event: Event) => {
    // Clicks made by code must pass: a download clicks its own link.
    if (!event.isTrusted) return
    event.preventDefault()
    event.stopPropagation()
  }
  for (const type of ['mousedown', 'contextmenu', 'click']) window.addEventListener(type, swallow, options)
  for (const type of ['click', 'pointerdown', 'keydown'])
    window.addEventListener(type, () => waiting.abort(), options)
}
