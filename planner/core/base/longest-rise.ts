interface Rise<T> {
  readonly end: T
  readonly before: Rise<T> | undefined
}

/** The longest increasing subsequence: as many items as possible, in their order, with ever larger numbers. */
export function longestRise<T>(items: readonly T[], numberOf: (item: T) => number): T[] {
  /** For each length, the rise that ends with the lowest number. */
  const rises: Rise<T>[] = []
  for (const end of items) {
    const length = rises.findLastIndex(rise => numberOf(rise.end) < numberOf(end)) + 1
    rises[length] = { end, before: rises[length - 1] }
  }
  const longest: T[] = []
  for (let rise = rises.at(-1); rise; rise = rise.before) longest.push(rise.end)
  return longest.reverse()
}
