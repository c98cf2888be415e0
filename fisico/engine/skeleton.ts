import { angleFrom, DEGREE, type Point, plus, polar } from './points.ts'

/**
 * The mannequin has 15 named points, in stage units. In their names, `D` is the body's right side and `I` its left. It is
 * the other way round if the mannequin is seen from the back, or looks left in the side view. Its postures are built from
 * the angles of its bones, and rest on the floor line.
 */
export type Side = 'D' | 'I'
type Paired = 'hombro' | 'codo' | 'mano' | 'cadera' | 'rodilla' | 'pie'
export type Joint = 'cadera' | 'cuello' | 'cabeza' | `${Paired}${Side}`
export type Hand = 'manoD' | 'manoI'

/** A posture. Old or damaged sheets may lack joints; the trunk is always there. */
export type Pose = { cadera: Point; cuello: Point } & { [J in Joint]?: Point }
export type FullPose = Record<Joint, Point>

export type View = 'lado' | 'frente' | 'espalda'
export const VIEWN: Record<View, string> = { lado: 'De lado', frente: 'De frente', espalda: 'De espaldas' }

/** The height of the floor line, and the middle about which everything is mirrored. */
export const FLOOR = 270
export const CENTRE = 200

/** The standard lengths of the bones: trunk, neck, upper arm, forearm, thigh and shin. */
export const L = { cuello: 76, cabeza: 22, brazo: 38, ante: 36, muslo: 54, tibia: 54 } as const
/** How far shoulders and hip joints lie from the middle of the body. */
const SHOULDER = 21
const HIP = 11

/** The parent of each joint: the one that it hangs on. */
export const PAR: Record<Exclude<Joint, 'cadera'>, Joint> = {
  cuello: 'cadera',
  cabeza: 'cuello',
  hombroD: 'cuello',
  hombroI: 'cuello',
  codoD: 'hombroD',
  manoD: 'codoD',
  codoI: 'hombroI',
  manoI: 'codoI',
  caderaD: 'cadera',
  caderaI: 'cadera',
  rodillaD: 'caderaD',
  pieD: 'rodillaD',
  rodillaI: 'caderaI',
  pieI: 'rodillaI',
}

/** Every joint but the root, parents before their children. */
export const ORDER = Object.keys(PAR) as (keyof typeof PAR)[]
export const JOINTS: readonly Joint[] = ['cadera', ...ORDER]
const PAIRS: readonly Paired[] = ['hombro', 'codo', 'mano', 'cadera', 'rodilla', 'pie']
export const SIDES: readonly Side[] = ['D', 'I']

/** The true length of the bone that ends at a joint. Pointing towards the viewer, it looks shorter. */
export const BONE = new Map<Joint, number>([
  ['cuello', L.cuello],
  ['cabeza', L.cabeza],
  ...SIDES.flatMap((s): [Joint, number][] => [
    [`codo${s}`, L.brazo],
    [`mano${s}`, L.ante],
    [`rodilla${s}`, L.muslo],
    [`pie${s}`, L.tibia],
  ]),
])

export const KIDS = new Map<Joint, Joint[]>(
  JOINTS.map(joint => [joint, ORDER.filter(child => PAR[child] === joint)]),
)

/** All joints that hang on a joint, depth first. */
export function desc(joint: Joint): Joint[] {
  return KIDS.get(joint)!.flatMap(child => [child, ...desc(child)])
}

/**
 * A posture, given by the angles of the bones on the screen in degrees: 0 points right, 90 down. `t` is the trunk, `h` the
 * head; arms (`a`) and legs (`l`) have an upper and a lower bone.
 */
export interface PoseSpec {
  hip?: Point
  t: number
  h: number
  aD: readonly [number, number]
  aI: readonly [number, number]
  lD: readonly [number, number]
  lI: readonly [number, number]
}

/** Builds a posture. If `side`, it is seen in profile: both shoulders lie on the neck, and both hip joints on the hip. */
export function build(spec: PoseSpec, side: boolean): FullPose {
  const hip: Point = spec.hip ? [...spec.hip] : [0, 0]
  const neck = polar(hip, L.cuello, spec.t * DEGREE)
  const trunk = trunkPoints(hip, neck, spec.t * DEGREE, side)
  const elbowD = polar(trunk.hombroD, L.brazo, spec.aD[0] * DEGREE)
  const elbowI = polar(trunk.hombroI, L.brazo, spec.aI[0] * DEGREE)
  const kneeD = polar(trunk.caderaD, L.muslo, spec.lD[0] * DEGREE)
  const kneeI = polar(trunk.caderaI, L.muslo, spec.lI[0] * DEGREE)
  return {
    ...trunk,
    cabeza: polar(neck, L.cabeza, spec.h * DEGREE),
    codoD: elbowD,
    manoD: polar(elbowD, L.ante, spec.aD[1] * DEGREE),
    codoI: elbowI,
    manoI: polar(elbowI, L.ante, spec.aI[1] * DEGREE),
    rodillaD: kneeD,
    pieD: polar(kneeD, L.tibia, spec.lD[1] * DEGREE),
    rodillaI: kneeI,
    pieI: polar(kneeI, L.tibia, spec.lI[1] * DEGREE),
  }
}

/** The same posture with bones of the standard length. */
export function normPose(pose: Pose, side: boolean): Pose {
  const trunkAngle = angleFrom(pose.cadera, pose.cuello)
  const hip: Point = [...pose.cadera]
  const result: Pose = trunkPoints(hip, polar(hip, L.cuello, trunkAngle), trunkAngle, side)
  const grow = (joint: keyof typeof PAR, length: number) => {
    const [parent, from, to] = [result[PAR[joint]], pose[PAR[joint]], pose[joint]]
    if (parent && from && to) result[joint] = polar(parent, length, angleFrom(from, to))
  }
  grow('cabeza', L.cabeza)
  for (const s of SIDES) {
    grow(`codo${s}`, L.brazo)
    grow(`mano${s}`, L.ante)
    grow(`rodilla${s}`, L.muslo)
    grow(`pie${s}`, L.tibia)
  }
  return result
}

function trunkPoints(cadera: Point, cuello: Point, angle: number, side: boolean) {
  const across = (from: Point, half: number, turn: 1 | -1): Point =>
    side ? [...from] : polar(from, half, angle + (turn * Math.PI) / 2)
  return {
    cadera,
    cuello,
    hombroD: across(cuello, SHOULDER, -1),
    hombroI: across(cuello, SHOULDER, 1),
    caderaD: across(cadera, HIP, -1),
    caderaI: across(cadera, HIP, 1),
  }
}

/** How far the body reaches below a joint: the head's edge, a foot's sole, half a limb. */
function margin(joint: Joint): number {
  if (joint === 'cabeza') return 15
  return joint === 'pieD' || joint === 'pieI' ? 7 : 5
}

/** The `y` of the figure's lowest edge, on which it would stand. */
export function lowest(pose: Pose): number {
  return Math.max(...points(pose).map(([joint, point]) => point[1] + margin(joint)))
}

/** Centres the pose and puts it on the floor. With `hang`, it keeps its height. */
export function place<P extends Pose>(pose: P, hang = false): P {
  const xs = points(pose).map(([, point]) => point[0])
  return shift(pose, [CENTRE - (Math.min(...xs) + Math.max(...xs)) / 2, hang ? 0 : FLOOR - lowest(pose)])
}

/** Moves all points of the pose by `step`, and returns the same object. */
export function shift<P extends Pose>(pose: P, step: Point): P {
  for (const [joint, point] of points(pose)) pose[joint] = plus(point, step)
  return pose
}

/** `swap` also exchanges right and left joints, which is needed unless the figure is seen from the side. */
export function mirrorPose<P extends Pose>(pose: P, swap: boolean, centre = CENTRE): P {
  for (const [joint, [x, y]] of points(pose)) pose[joint] = [2 * centre - x, y]
  return swap ? swapSides(pose) : pose
}

export function swapSides<P extends Pose>(pose: P, stems: readonly Paired[] = PAIRS): P {
  for (const stem of stems) {
    const [right, left] = [pose[`${stem}D`], pose[`${stem}I`]]
    put(pose, `${stem}D`, left)
    put(pose, `${stem}I`, right)
  }
  return pose
}

function put(pose: Pose, joint: `${Paired}${Side}`, point: Point | undefined): void {
  if (point) pose[joint] = point
  else delete pose[joint]
}

export function copyPose<P extends Pose>(pose: P): P {
  return structuredClone(pose)
}

/** The joints that a pose has, with their points. */
export function points(pose: Pose): [Joint, Point][] {
  return Object.entries(pose) as [Joint, Point][]
}

export function sideOf(joint: Joint): Side | undefined {
  return joint.endsWith('D') ? 'D' : joint.endsWith('I') ? 'I' : undefined
}

export function isHand(joint: Joint): joint is Hand {
  return joint === 'manoD' || joint === 'manoI'
}

/** A joint's name without its side. */
export function stemOf(joint: Joint): string {
  return sideOf(joint) ? joint.slice(0, -1) : joint
}
