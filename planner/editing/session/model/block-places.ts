import { longestRise } from '../../../core/base/longest-rise.ts'

/**
 * Numbers that put a session's blocks in order, given the present ones. As many blocks as possible keep theirs, since a new
 * number has the block written again; the others get numbers in between.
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
