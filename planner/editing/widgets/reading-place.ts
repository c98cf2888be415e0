/** Where on the screen reading begins: a little below the bar, clear of the gaps between two exercises. */
export const READING_LINE = 96

/** What is being read in an editor, from the innermost element outwards. */
export function whatIsRead(): Element[] {
  const page = globalThis.document?.querySelector('.editor-sheet')
  if (!page) return []
  const x = window.innerWidth / 4
  const elements = document.elementsFromPoint(x, READING_LINE).filter(element => page.contains(element))
  // An exercise that begins further down and reaches the middle is what is read, not the end of the one above it.
  const main = document.elementFromPoint(x, window.innerHeight / 2)?.closest('.block')
  if (main && main.getBoundingClientRect().top > READING_LINE) elements.unshift(main)
  return elements
}
