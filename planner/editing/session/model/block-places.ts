/**
 * The numbers that put a session's blocks in their order, given those that they have so far. As many as can keep theirs
 * do, and the others go between them: a block with another number is written anew.
 */
export function placesInOrder(places: readonly (number | undefined)[]): number[] {
  const kept = longestRise(places)
  let last = (places[kept[0] ?? -1] ?? 0) - 1
  return places.map((place, at) => {
    const next = places[kept.find(other => other >= at) ?? -1]
    if (kept.includes(at)) last = place!
    else last = next === undefined ? Math.floor(last) + 1 : (last + next) / 2
    return last
  })
}

/** Where the most numbers stand that already rise. */
function longestRise(numbers: readonly (number | undefined)[]): number[] {
  /** The longest rise that ends at each. */
  const rises: number[][] = []
  for (const [at, number] of numbers.entries()) {
    const before = rises.filter((_, other) => numbers[other]! < number!)
    rises.push(number === undefined ? [] : [...longest(before), at])
  }
  return longest(rises)
}

function longest(lists: readonly number[][]): number[] {
  return lists.reduce((best, list) => (list.length > best.length ? list : best), [])
}
