export type Pair = readonly [a: number, b: number]

/**
 * The pairs of indices, rising in both lists, with the highest sum of scores; only a positive score pairs.
 * On a tie a pair is taken at once, and an element of `a` is skipped before one of `b`.
 */
export function lcsPairs<T>(a: readonly T[], b: readonly T[], score: (x: T, y: T) => number): Pair[] {
  // The cell of i and j holds the best sum for the lists from there on.
  const width = b.length + 1
  const best = new Float64Array((a.length + 1) * width)
  for (let i = a.length - 1; i >= 0; i--) {
    for (let j = b.length - 1, cell = i * width + j; j >= 0; j--, cell--) {
      const skipping = Math.max(best[cell + width]!, best[cell + 1]!)
      const points = score(a[i]!, b[j]!)
      best[cell] = points > 0 ? Math.max(skipping, best[cell + width + 1]! + points) : skipping
    }
  }

  const pairs: Pair[] = []
  for (let i = 0, j = 0; i < a.length && j < b.length; ) {
    const cell = i * width + j
    const points = score(a[i]!, b[j]!)
    if (points > 0 && best[cell] === best[cell + width + 1]! + points) pairs.push([i++, j++])
    else if (best[cell + width]! >= best[cell + 1]!) i++
    else j++
  }
  return pairs
}

/** `lcsPairs` for equal words. A common beginning pairs anyway; cutting off a common end would change ties. */
export function equalPairs(a: readonly string[], b: readonly string[]): Pair[] {
  const pairs: Pair[] = []
  let same = 0
  while (same < a.length && a[same] === b[same]) pairs.push([same, same++])

  // This runs at every key, and numbers compare faster than texts.
  const ids = new Map([...a, ...b].map((word, id) => [word, id]))
  const idsOf = (words: readonly string[]) => words.slice(same).map(word => ids.get(word)!)
  for (const [i, j] of lcsPairs(idsOf(a), idsOf(b), sameId)) pairs.push([same + i, same + j])
  return pairs
}

function sameId(x: number, y: number): number {
  return x === y ? 1 : 0
}
