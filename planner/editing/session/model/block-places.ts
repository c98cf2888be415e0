import { longestRise } from '../../../core/base/longest-rise.ts'

/**
 * Returns the numbers by which a session's blocks are sorted, given their present ones. As many blocks as possible keep
 * theirs, since a block with a new number must be written again. The others get numbers in between.
 */
export function placesInOrder(places: readonly (number | undefined)[]): number[] {
  const numbered = [...places.keys()].filter(at => places[at] !== undefined)
  const kept = longestRise(numbered, at => places[at]!)
  let last = (places[kept[0] ?? -1] ?? 0) - 1
  return places.map((place, at) => {
    const next = places[kept.find(other => other >= at) ?? -1]
    if (kept.includes(at)) last = place!
    else last = next === undefined ? Math.floor(last) + 1 : (last + next) / 2
    return last
  })
}
