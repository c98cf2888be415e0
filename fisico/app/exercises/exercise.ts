import { U } from '../../engine/equipment.ts'
import { type Point, plus } from '../../engine/points.ts'
import type { ArcGroup, FigureArrow, FigureItem, Holder } from '../../engine/sheet.ts'
import { FLOOR, type FullPose, type Joint, type PoseSpec, type Side } from '../../engine/skeleton.ts'
import type { FineZoneKey, TypeKey } from '../classification.ts'

/**
 * A ready exercise in few words: how the body stands at the start and at the end, and with which equipment. Sheets and
 * pictures are built from it. All figures look to the right, or at the viewer.
 */
export interface PredefinedExercise {
  /** Its name, which no other exercise has. */
  n: string
  /** Seen from the front; otherwise from the side. */
  v?: 'frente'
  /** Its type and its zone of the body. */
  cl: readonly [TypeKey, FineZoneKey]
  /** The joint that has the same x in the start and the end pose: by default the right foot; with null, none. */
  an?: Joint | null
  i: PoseSketch
  /** The end pose; missing when the start pose is only held. */
  f?: PoseSketch
  it?: OfStart<readonly ItemSketch[]>
  /** Measured angles, trails of joints, and texts that stand beside a joint of the start pose. */
  a?: readonly (readonly [ArcGroup, Side, mode: string])[]
  r?: readonly Joint[]
  t?: readonly (readonly [text: string, joint: Joint, dx: number, dy: number])[]
  /** Arrows, where the two poses alone don't show the movement. */
  ar?: OfStart<readonly Omit<FigureArrow, 'id'>[]>
}

/** A value, or a function that computes it from the start pose. */
export type OfStart<T> = T | ((start: FullPose) => T)

/** The angles of the bones, and where the body is: on the floor, unless `at` or `up` says otherwise. */
export interface PoseSketch extends PoseSpec {
  /** A joint and the point on which it lies. */
  at?: OfStart<readonly [Joint, number, number]>
  /** How far the body is lifted off the floor, and moved to the right. */
  up?: OfStart<number>
  dx?: number
  /** The same as the exercise's `an`, for this pose alone. */
  an?: Joint | null
  /**
   * Hands and feet that lie on a point, or stay where they were at the start. Their angles then only tell to
   * which side the elbow or knee bends.
   */
  to?: { readonly [E in HandOrFoot]?: Spot }
  keep?: readonly HandOrFoot[]
  /** Factors for the length of bones, by the joint at their far end: 0.5 for a thigh that points at the viewer. */
  bones?: { readonly [J in HandOrFoot | `rodilla${Side}`]?: number }
}

export type HandOrFoot = `mano${Side}` | `pie${Side}`
type Spot = (pose: FullPose) => Point
export type ItemSketch = Pick<FigureItem, 't'> & Partial<FigureItem>

type Bend = readonly [number, number]

/** Bends both arms, or both legs, nearly alike: at the same angles, the near one would hide the far one. */
export const arms = (upper: number, lower: number) => ({
  aD: [upper, lower] as Bend,
  aI: [upper + 4, lower + 4] as Bend,
})
export const legs = (upper: number, lower: number) => ({
  lD: [upper, lower] as Bend,
  lI: [upper + 3, lower - 1] as Bend,
})

/** A point beside a joint of the same pose. */
export const nextTo =
  (joint: Joint, dx = 0, dy = 0): Spot =>
  pose =>
    plus(pose[joint], [dx, dy])

export const held = (t: string, att: Holder = 'manoD', more?: Partial<FigureItem>): ItemSketch => ({
  t,
  att,
  ...more,
})
export const inBothHands = (t: string, more?: Partial<FigureItem>): ItemSketch => ({
  t,
  att: 'manoD',
  two: true,
  ...more,
})

export function arrow(from: Point, to: Point, bend?: Point): Omit<FigureArrow, 'id'> {
  const [[x1, y1], [x2, y2]] = [from.map(Math.round) as Point, to.map(Math.round) as Point]
  return { x1, y1, x2, y2, ...(bend && { xc: Math.round(bend[0]), yc: Math.round(bend[1]) }) }
}

/** A box for a joint to rest on. `below` is how far the body reaches below that joint. */
export function boxAt(start: FullPose, joint: Joint, dx: number, below = 7): ItemSketch {
  const [x, y] = start[joint]
  const alt = Math.max(20, Math.round((FLOOR - y - below) / U))
  return { t: 'e_cajon', x: x + dx, p: { alt } }
}
