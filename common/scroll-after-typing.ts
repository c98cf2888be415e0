import { isPageZoomed } from './page-zoom.ts'

/**
 * Undoes the scrolling that makes a tap miss its button: when a tap leaves a text field, a phone's keyboard completes the
 * word that was being typed, and the browser scrolls to it. Installed once, for the whole page.
 */
export function keepScrollOnLeavingField(): void {
  const noteScroll = () => {
    const field = document.activeElement
    if (!isTextField(field)) return
    const parents: Element[] = []
    for (let next = field.parentElement; next; next = next.parentElement) parents.push(next)
    const tops = parents.map(parent => parent.scrollTop)
    const putBack = () => parents.forEach((parent, at) => void parent.scrollTo({ top: tops[at] }))
    field.addEventListener('blur', putBack, { once: true })
    // A press moves the focus at once, or not at all: a later `blur` has another cause.
    setTimeout(() => field.removeEventListener('blur', putBack))
  }
  document.addEventListener('mousedown', noteScroll, true)
}

/**
 * iPhones may leave the page pushed up after the keyboard has closed. This is for pages that never scroll: no finger could
 * pull them down again.
 */
export function pullPageDownAfterTyping(): void {
  const pullDown = () => {
    if (!isTextField(document.activeElement) && !isPageZoomed()) window.scrollTo(0, 0)
  }
  document.addEventListener('focusout', () => setTimeout(pullDown, KEYBOARD_CLOSES_MS))
}

const KEYBOARD_CLOSES_MS = 300

function isTextField(element: Element | null): element is HTMLInputElement | HTMLTextAreaElement {
  return element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement
}
