/** A finger that has pushed or carried something presses nothing when it is lifted; the next press counts again. */
export function swallowClick(element: HTMLElement): void {
  const swallowing = new AbortController()
  const { signal } = swallowing
  const end = () => swallowing.abort()
  element.addEventListener(
    'click',
    event => {
      event.stopPropagation()
      event.preventDefault()
      end()
    },
    { capture: true, signal },
  )
  window.addEventListener('pointerdown', end, { capture: true, signal })
  setTimeout(end, 350)
}
