export type Pair = readonly [a: number, b: number]

/**
 * Pairs elements of two lists, keeping the order of both, so that the sum of the pairs' scores is as high as possible.
 * Only elements with a positive score are paired. On a tie a pair is taken at once, and an element of `a` is skipped before
 * one of `b`.
 */
export function lcsPairs<T>(a: readonly T[], b: readonly T[], score: (x: T, y: T) => number): Pair[] {
  const width = b.length + 1
  const best = new Float64Array((a.length + 1) * width)
  for (let i = a.length - 1; i >= 0; i--) {
    for (let j = b.length - 1, cell = i * width + j; j >= 0; j--, cell--) {
      const skipping = Math.max(best[cell + width]!, best[cell + 1]!)
      const points = score(a[i]!, b[j]!)
      best[cell] = points > 0 ? Math.max(skipping, best[cell + width + 1]! + points) : skipping
    }
  }
  return bestPath(best, a, b, score)
}

/** Reads the pairs from `best`, whose cell for i and j holds the highest sum for `a` from i on and `b` from j on. */
function bestPath<T>(
  best: ArrayLike<number>,
  a: readonly T[],
  b: readonly T[],
  score: (x: T, y: T) => number,
): Pair[] {
  const width = b.length + 1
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

/** A faster `lcsPairs` for equal words: it pairs a common beginning at once, but no common end, which would change ties. */
export function equalPairs(a: readonly string[], b: readonly string[]): Pair[] {
  const pairs: Pair[] = []
  let commonStart = 0
  while (commonStart < a.length && a[commonStart] === b[commonStart]) pairs.push([commonStart, commonStart++])

  const ids = new Map([...a, ...b].map((word, id) => [word, id]))
  const idsOf = (words: readonly string[]) => words.slice(commonStart).map(word => ids.get(word)!)
  const [x, y] = [idsOf(a), idsOf(b)]
  for (const [i, j] of bestPath(commonLengths(x, y), x, y, sameId))
    pairs.push([commonStart + i, commonStart + j])
  return pairs
}

/** Runs at every keystroke, over a million cells in a long text: hence numbers for words, small cells and no calls. */
function commonLengths(a: readonly number[], b: readonly number[]): Uint16Array {
  const width = b.length + 1
  const best = new Uint16Array((a.length + 1) * width)
  for (let i = a.length - 1; i >= 0; i--) {
    const word = a[i]
    for (let j = b.length - 1, cell = i * width + j, length = 0; j >= 0; j--, cell--) {
      length = word === b[j] ? best[cell + width + 1]! + 1 : Math.max(length, best[cell + width]!)
      best[cell] = length
    }
  }
  return best
}

function sameId(x: number, y: number): number {
  return x === y ? 1 : 0
}
