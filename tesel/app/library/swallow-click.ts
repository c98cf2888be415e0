/** A finger that has pushed or carried something presses nothing when it is lifted. */
export function swallowClick(element: HTMLElement): void {
  const swallowing = new AbortController()
  element.addEventListener(
    'click',
    event => {
      event.stopPropagation()
      event.preventDefault()
      swallowing.abort()
    },
    { capture: true, signal: swallowing.signal },
  )
  setTimeout(() => swallowing.abort(), 350)
}
