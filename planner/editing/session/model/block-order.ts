import { longestRise } from '../../../core/base/longest-rise.ts'

/**
 * Returns the numbers by which a session's blocks are sorted, given their present ones. As many blocks as possible keep
 * theirs, since a block with a new number must be written again. The others get numbers in between.
 */
export function orderNumbers(present: readonly (number | undefined)[]): number[] {
  const numbered = [...present.keys()].filter(at => present[at] !== undefined)
  const kept = longestRise(numbered, at => present[at]!)
  let last = (present[kept[0] ?? -1] ?? 0) - 1
  return present.map((ord, at) => {
    const next = present[kept.find(other => other >= at) ?? -1]
    if (kept.includes(at)) last = ord!
    else last = next === undefined ? Math.floor(last) + 1 : (last + next) / 2
    return last
  })
}
