/**
 * The coach is assumed to read what lies this many pixels down the screen. That is inside an exercise that was scrolled up
 * to the bar, not in the gap above it.
 */
export const READING_LINE = 96

/** What is being read in an editor, from the innermost element outwards. */
export function whatIsRead(): Element[] {
  const page = document.querySelector('.editor-sheet')
  if (!page) return []
  const elements = document.elementsFromPoint(window.innerWidth / 4, READING_LINE)
  return elements.filter(element => page.contains(element))
}
