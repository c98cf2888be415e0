/** A long list renders only as far as it has been scrolled. Code that needs more of the page asks for it here. */

const lists = new Set<(pixels: number) => void>()

/** Asks for a page that can be scrolled this far; without a figure, for all of it. */
export function askForLength(pixels = Number.POSITIVE_INFINITY): void {
  for (const lengthen of lists) lengthen(pixels)
}

export function onLengthAsked(lengthen: (pixels: number) => void): () => void {
  lists.add(lengthen)
  return () => lists.delete(lengthen)
}
