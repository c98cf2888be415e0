/** Where on the screen reading begins: a little below the bar, clear of the gaps between two exercises. */
export const READING_LINE = 96

/** What is being read in an editor, from the innermost element outwards. */
export function whatIsRead(): Element[] {
  const page = document.querySelector('.editor-sheet')
  if (!page) return []
  const elements = document.elementsFromPoint(window.innerWidth / 4, READING_LINE)
  return elements.filter(element => page.contains(element))
}
