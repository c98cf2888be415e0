import { clamp } from '../../common/clamp.ts'
import { V } from './catalogue.ts'
import { val } from './equipment.ts'
import type { Point } from './points.ts'
import type { FigureSheet } from './sheet.ts'
import { FLOOR, type Joint, type Pose, stemOf } from './skeleton.ts'

/** What joints rest on and are caught by: the floor, the tops of equipment and scenes, walls, bars. */
export interface SnapSurface {
  xa: number
  xb: number
  ya: number
  yb: number
  /** A wall: steeper than 45°. */
  vert: boolean
  /** The `x` of its middle. */
  x: number
  /** A bar that a hand closes around. */
  grip: boolean
  /** The surface's y at this `x`. */
  at(x: number): number
}

/** The joints that surfaces catch. Of two that are equally near, the first in this list is caught. */
export const SNAP_J: readonly Joint[] = [
  'pieD',
  'pieI',
  'manoD',
  'manoI',
  'rodillaD',
  'rodillaI',
  'codoD',
  'codoI',
  'cuello',
  'cabeza',
  'cadera',
]

const SNAP_OFF = new Map([
  ['pie', 6],
  ['mano', 6],
  ['rodilla', 8],
  ['codo', 6],
  ['cuello', 13],
  ['cabeza', 14],
  ['cadera', 13],
  ['hombro', 6],
])

/** How thick the body is around a joint: the gap that it keeps from a surface. */
export function jOff(joint: Joint): number {
  return SNAP_OFF.get(stemOf(joint)) ?? 5
}

function offOf(joint: Joint, surface: SnapSurface): number {
  return surface.grip && stemOf(joint) === 'mano' ? 0 : jOff(joint)
}

/** A sheet's surfaces: first the floor, then those of its equipment and scenes, unless they are held or turned. */
export function surfaces(sheet: FigureSheet): SnapSurface[] {
  const list = [surface([-10000, FLOOR], [10000, FLOOR], false)]
  for (const item of sheet.items) {
    if (item.att || (item.r ?? 0) % 360 !== 0) continue
    const [size, flip] = [item.s ?? 1, item.fx ?? 1]
    const place = (x: number, y: number): Point => [item.x + x * size * flip, item.y + y * size]
    for (const [x1, y1, x2, y2, grip] of val(V(item.t, sheet.vista).top, item) ?? [])
      list.push(surface(place(x1, y1), place(x2, y2), !!grip))
  }
  return list
}

function surface([x1, y1]: Point, [x2, y2]: Point, grip: boolean): SnapSurface {
  return {
    xa: Math.min(x1, x2),
    xb: Math.max(x1, x2),
    ya: Math.min(y1, y2),
    yb: Math.max(y1, y2),
    vert: Math.abs(x2 - x1) < Math.abs(y2 - y1),
    x: (x1 + x2) / 2,
    grip,
    at: x => (x1 === x2 ? Math.min(y1, y2) : y1 + ((x - x1) / (x2 - x1)) * (y2 - y1)),
  }
}

/** Where a joint at that point would touch a surface: the x for a wall, the y for any other. */
export function touching(joint: Joint, [x]: Point, surface: SnapSurface): number {
  const gap = offOf(joint, surface)
  if (surface.vert) return x < surface.x ? surface.x - gap : surface.x + gap
  return surface.at(clamp(x, surface.xa, surface.xb)) - gap
}

/** Whether a point lies within a surface's extent, widened by `slack`. */
export function beside([x, y]: Point, surface: SnapSurface, slack: number): boolean {
  return surface.vert
    ? y >= surface.ya - slack && y <= surface.yb + slack
    : x >= surface.xa - slack && x <= surface.xb + slack
}

interface Snap {
  dx: number
  dy: number
  /** How far the joint is moved. */
  a: number
}

/** The nearest surface within reach: walls move a joint sideways, all others up or down. */
export function snapPoint(list: readonly SnapSurface[], joint: Joint, at: Point, reach: number): Snap | null {
  let best: Snap | null = null
  for (const surface of list) {
    if (!beside(at, surface, 6)) continue
    const step = touching(joint, at, surface) - at[surface.vert ? 0 : 1]
    const a = Math.abs(step)
    if (a < reach && (!best || a < best.a))
      best = surface.vert ? { dx: step, dy: 0, a } : { dx: 0, dy: step, a }
  }
  return best
}

/** Whether a joint at that point is no further than `tolerance` from touching a surface. */
export function nearSurf(list: readonly SnapSurface[], joint: Joint, at: Point, tolerance: number): boolean {
  return list.some(
    surface =>
      beside(at, surface, tolerance) &&
      Math.abs(touching(joint, at, surface) - at[surface.vert ? 0 : 1]) <= tolerance,
  )
}

/** How far the lowest of the joints goes through the floor; 0 when none does. */
export function depthBelowFloor(pose: Pose, joints: readonly Joint[]): number {
  const through = Math.max(0, ...joints.map(joint => depth(pose, joint)))
  return through > 1e-6 ? through : 0
}

/** How much deeper into the floor a move takes the joints. Some joints of a lying or kneeling figure are in it already. */
export function sinking(before: Pose, after: Pose, set: readonly Joint[]): number {
  return Math.max(0, depthBelowFloor(after, set) - depthBelowFloor(before, set))
}

/** The joint nearest to the floor or deepest below it. */
export function lowestJoint(pose: Pose, joints: readonly Joint[]): Joint | null {
  let lowest: Joint | null = null
  for (const joint of joints)
    if (pose[joint] && (!lowest || depth(pose, joint) > depth(pose, lowest))) lowest = joint
  return lowest
}

function depth(pose: Pose, joint: Joint): number {
  const point = pose[joint]
  return point ? point[1] + jOff(joint) - FLOOR : Number.NEGATIVE_INFINITY
}
