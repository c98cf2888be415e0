import { clamp } from '../../common/clamp.ts'
import { angleFrom, bends, distance, type Point, polar } from './points.ts'
import { FLOOR, type Hand, L, type Pose, type Side, sideOf } from './skeleton.ts'
import { jOff } from './surfaces.ts'

/** Brings an arm of the standard length to a point, or as near as it reaches, with the elbow hanging down. */
export function armTo(pose: Pose, side: Side, target: Point): void {
  const [shoulder, other] = [pose[`hombro${side}`], pose[`hombro${side === 'D' ? 'I' : 'D'}`]]
  if (!shoulder || !other) return
  const outward = shoulder[0] < other[0] ? -1 : 1
  const hand = within(shoulder, L.brazo, L.ante, target)
  const [one, two] = bends(shoulder, L.brazo, L.ante, hand)
  // Of the two possible elbows, the lower one is taken or, if they are equally high, the one further out.
  const lower = Math.abs(one[1] - two[1]) > 1 ? one[1] > two[1] : (one[0] - two[0]) * outward >= 0
  pose[`codo${side}`] = lower ? one : two
  pose[`mano${side}`] = hand
}

/**
 * Puts a hand on a point of what it holds, or as near as the arm reaches; the elbow moves as little as it can.
 * `free`: the forearm stretches instead.
 */
export function handTo(pose: Pose, hand: Hand, target: Point, free: boolean): void {
  const side = sideOf(hand)!
  const [shoulder, elbow, from] = [pose[`hombro${side}`], pose[`codo${side}`], pose[hand]]
  if (!shoulder || !elbow || !from) return
  const lowest = FLOOR - jOff(hand)
  const above: Point = [target[0], Math.min(target[1], lowest)]
  if (free) {
    pose[hand] = above
    return
  }
  const [upper, lower] = [distance(shoulder, elbow), distance(elbow, from)]
  const at = within(shoulder, upper, lower, above)
  const [near, far] = bends(shoulder, upper, lower, at).sort(
    (a, b) => distance(a, elbow) - distance(b, elbow),
  )
  // The elbow must not go through the floor if it can bend the other way.
  pose[`codo${side}`] = near![1] > lowest && far![1] <= lowest ? far! : near!
  pose[hand] = at
}

/** The shoulder of a hand and how far the arm reaches from it. */
export function reachOf(pose: Pose, hand: Hand): { from: Point; reach: number } | null {
  const side = sideOf(hand)!
  const [from, elbow, at] = [pose[`hombro${side}`], pose[`codo${side}`], pose[hand]]
  return from && elbow && at ? { from, reach: distance(from, elbow) + distance(elbow, at) - 0.5 } : null
}

/** The point itself when an arm reaches it, else the nearest on the line from the shoulder. */
function within(shoulder: Point, upper: number, lower: number, target: Point): Point {
  const away = distance(shoulder, target)
  const reach = clamp(away, Math.abs(upper - lower) + 0.5, upper + lower - 0.5)
  return reach === away ? [...target] : polar(shoulder, reach, angleFrom(shoulder, target))
}
