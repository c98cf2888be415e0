/**
 * A phone's keyboard ends its word when a tap leaves the field. The browser then scrolls to the word, and the tap would miss
 * its button. Installed once, for the whole page.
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
    // A press moves the focus at once, or not at all.
    setTimeout(() => field.removeEventListener('blur', putBack))
  }
  document.addEventListener('mousedown', note, true)
}
