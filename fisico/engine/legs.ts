import { kneeBad } from './limits.ts'
import { angleFrom, bends, cross, distance, minus, type Point, polar } from './points.ts'
import type { FigureSheet } from './sheet.ts'
import { FLOOR, L, type Pose, SIDES, type Side } from './skeleton.ts'
import { jOff } from './surfaces.ts'

/** The pose `after` with the feet where they were `before`, as far as the legs reach; null if a leg can't bend like that. */
export function onFeet(sheet: FigureSheet, before: Pose, after: Pose): Pose | null {
  const result = { ...after }
  for (const s of SIDES) {
    const leg = legBetween(sheet, before, s, after[`cadera${s}`], before[`pie${s}`])
    if (!leg) return null
    Object.assign(result, leg)
  }
  return result
}

/**
 * The leg from `hip` to `foot`, or stretched towards the foot if it is too short. The knee bends to the same side as
 * before, unless the floor or the body's limits forbid that.
 */
export function legBetween(
  sheet: FigureSheet,
  before: Pose,
  s: Side,
  hip: Point | undefined,
  foot: Point | undefined,
): Partial<Pose> | null {
  const [oldHip, oldKnee, oldFoot] = [before[`cadera${s}`], before[`rodilla${s}`], before[`pie${s}`]]
  if (!oldHip || !oldKnee || !oldFoot || !hip || !foot) return {}
  const [thigh, shin] = [distance(oldHip, oldKnee), distance(oldKnee, oldFoot)]
  const isFolded = distance(oldHip, oldFoot) < (thigh + shin) / 3
  const looksShort = thigh + shin < 0.9 * (L.muslo + L.tibia)
  // A leg that is folded or looks short is bent towards the viewer; in the side view, only if it is both.
  if (sheet.vista === 'lado' ? isFolded && looksShort : isFolded || looksShort) {
    const knee = kneeBefore(oldKnee, hip, Math.max(thigh, L.muslo), foot, Math.max(shin, L.tibia))
    if (knee) return { [`rodilla${s}`]: knee, [`pie${s}`]: foot }
  }
  const line = angleFrom(hip, foot)
  const reach = distance(hip, foot)
  if (reach >= thigh + shin - 0.01)
    return { [`rodilla${s}`]: polar(hip, thigh, line), [`pie${s}`]: polar(hip, thigh + shin, line) }

  const span = Math.max(reach, Math.abs(thigh - shin) + 0.01)
  const [one, other] = bends(hip, thigh, shin, foot, span)
  const bend = cross(minus(oldFoot, oldHip), minus(oldKnee, oldHip))
  const outward = (knee: Point) => Math.abs(knee[0] - hip[0])
  const straight = Math.abs(bend) <= 0.08 * thigh * shin
  // A straight knee could bend to either side: seen from the side it bends forwards, seen from the front outwards.
  const forwards = sheet.vista === 'lado' ? sheet.dir < 0 : outward(one) > outward(other)
  const inOrder = (straight ? forwards : bend > 0) ? [one, other] : [other, one]

  // A kneeling knee is closer to the floor than `jOff`: it may stay as deep as it was.
  const deepest = Math.max(oldKnee[1], FLOOR - jOff(`rodilla${s}`)) + 0.01
  const wasBad = kneeBad(sheet, oldHip, oldKnee, oldFoot)
  const knee = inOrder.find(at => at[1] <= deepest && (wasBad || !kneeBad(sheet, hip, at, foot)))
  return knee ? { [`rodilla${s}`]: knee, [`pie${s}`]: foot } : null
}

/**
 * The knee of a leg that is bent towards the viewer, whose bones may look shorter than they are. It stays, or moves as
 * little as it must.
 */
function kneeBefore(knee: Point, hip: Point, thigh: number, foot: Point, shin: number): Point | undefined {
  const fits = (at: Point) => distance(hip, at) < thigh + 0.01 && distance(foot, at) < shin + 0.01
  return [
    knee,
    polar(hip, thigh, angleFrom(hip, knee)),
    polar(foot, shin, angleFrom(foot, knee)),
    ...bends(hip, thigh, shin, foot),
  ]
    .filter(fits)
    .sort((a, b) => distance(a, knee) - distance(b, knee))[0]
}
