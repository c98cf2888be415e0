/**
 * Undoes the scrolling that makes a tap miss its button: when a tap leaves a text field, a phone's keyboard completes the
 * word that was being typed, and the browser scrolls to it. Installed once, for the whole page.
 */
export function keepPlaceOnLeaving(): void {
  const note = () => {
    const field = document.activeElement
    if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return
    const parents: Element[] = []
    for (let next = field.parentElement; next; next = next.parentElement) parents.push(next)
    const tops = parents.map(parent => parent.scrollTop)
    const putBack = () => parents.forEach((parent, at) => void parent.scrollTo({ top: tops[at] }))
    field.addEventListener('blur', putBack, { once: true })
    // A press moves the focus at once, or not at all: a later `blur` has another cause.
    setTimeout(() => field.removeEventListener('blur', putBack))
  }
  document.addEventListener('mousedown', note, true)
}
