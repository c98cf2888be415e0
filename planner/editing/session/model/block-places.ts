import { longestRise } from '../../../core/base/longest-rise.ts'

/**
 * The numbers that put a session's blocks in their order, given those that they have so far. As many as can keep theirs
 * do, and the others go between them: a block with another number is written anew.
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
