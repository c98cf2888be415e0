import { isRecord } from './stored.ts'

/**
 * Whether two values would be the same as JSON, whatever the order of their fields. It builds no text and skips objects
 * that both values share, so that comparing two versions of a state full of pictures is quick.
 */
export function sameJson(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (Array.isArray(one) && Array.isArray(other))
    return one.length === other.length && one.every((element, index) => sameJson(element, other[index]))
  if (!isRecord(one) || !isRecord(other)) return false
  return (
    Object.keys(one).every(key => sameJson(one[key], other[key])) &&
    Object.keys(other).every(key => key in one || other[key] === undefined)
  )
}
