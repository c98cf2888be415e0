/** A long list renders only as far as it has been scrolled. Code that needs more of the page asks for it here. */

const lists = new Set<(pixels: number) => void>()

/** Makes long lists render enough cards for the page to be scrolled down to `pixels`; by default, all of their cards. */
export function askForLength(pixels = Number.POSITIVE_INFINITY): void {
  for (const lengthen of lists) lengthen(pixels)
}

export function onLengthAsked(lengthen: (pixels: number) => void): () => void {
  lists.add(lengthen)
  return () => lists.delete(lengthen)
}
