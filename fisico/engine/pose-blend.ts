import { angleFrom, DEGREE, distance, type Point, polar, wrap } from './points.ts'
import { BONE, ORDER, PAR, type Pose, stemOf, type View } from './skeleton.ts'

/** A pose as its bones' angles and lengths. Blending these turns the limbs; blending joint positions would shorten them. */
interface AngleForm {
  root: Point
  b: Map<(typeof ORDER)[number], [angle: number, length: number]>
}

export function toAng(pose: Pose): AngleForm {
  const b: AngleForm['b'] = new Map()
  for (const joint of ORDER) {
    const [from, to] = [pose[PAR[joint]], pose[joint]]
    if (from && to) b.set(joint, [angleFrom(from, to), distance(from, to)])
  }
  return { root: [...pose.cadera], b }
}

/**
 * The pose at the fraction `u` of the way from A to B. Bones turn the shorter way round. Instead of turning by more than
 * 90°, some shrink and grow again, as if they swung past the viewer: those that look short, like the thighs of a squat seen
 * from the front, and shins seen from the front or from behind, since no knee bends sideways.
 */
export function mixAng(A: AngleForm, B: AngleForm, u: number, view: View = 'lado'): Pose {
  const blend = (a: number, b: number) => a + (b - a) * u
  const pose: Partial<Pose> = { cadera: [blend(A.root[0], B.root[0]), blend(A.root[1], B.root[1])] }
  for (const [joint, [angle, length]] of A.b) {
    const [parent, end] = [pose[PAR[joint]], B.b.get(joint)]
    if (!parent || !end) continue
    const turn = wrap(end[0] - angle)
    const looksShort = Math.min(length, end[1]) < 0.9 * (BONE.get(joint) ?? 0)
    const isShin = view !== 'lado' && stemOf(joint) === 'pie'
    pose[joint] =
      (looksShort || isShin) && Math.abs(turn) > 90 * DEGREE
        ? polar(polar(parent, length * (1 - u), angle), end[1] * u, end[0])
        : polar(parent, blend(length, end[1]), angle + turn * u)
  }
  return pose as Pose
}
