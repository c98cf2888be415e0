import { clamp } from '../../common/clamp.ts'
import { ANG_OK, arcDegF } from './angles.ts'
import type { MoveMarks } from './drag.ts'
import { onFeet } from './legs.ts'
import { angBad } from './limits.ts'
import { angleFrom, DEGREE, distance, minus, type Point, plus, polar, wrap } from './points.ts'
import type { FigureSheet } from './sheet.ts'
import { desc, FLOOR, JOINTS, type Joint, PAR, type Pose, points, shift, stemOf } from './skeleton.ts'
import {
  beside,
  depthBelowFloor,
  jOff,
  lowestJoint,
  SNAP_J,
  type SnapSurface,
  sinking,
  snapPoint,
  surfaces,
  touching,
} from './surfaces.ts'

/** What a move depends on besides the sheet; the move notes in `drag` what caught or followed the joint. */
export interface MoveContext {
  magnet: boolean
  grid: boolean
  /** Whether bones may change their length. */
  free: boolean
  /** The width of what the stage shows: zoomed in, the magnet reaches less far. */
  viewWidth: number
  drag: MoveMarks
}

/**
 * Moves a joint towards a point, changing `pose` itself. Nothing goes through the floor. Unless `ctx.free`, limbs keep their
 * length, and knees, hips and neck bend no further than is natural.
 */
export function moveJoint(
  sheet: FigureSheet,
  pose: Pose,
  joint: Joint,
  point: Point,
  ctx: MoveContext,
): void {
  ctx.drag.snapAt = null
  if (joint === 'cadera') {
    moveHip(sheet, pose, point, ctx)
    return
  }
  const [from, parent] = [pose[joint], pose[PAR[joint]]]
  if (!from || !parent) return
  const set = [joint, ...desc(joint)].filter(it => pose[it])
  const limb = ['mano', 'pie'].includes(stemOf(joint))
  if (ctx.free) stretch(sheet, pose, joint, set, minus(point, from), ctx)
  else if (!limb || !ikMove(sheet, pose, joint, point, ctx)) turn(sheet, pose, joint, set, parent, point, ctx)
}

/** Moves the whole mannequin so that its hip comes to the point. */
export function moveBody(sheet: FigureSheet, pose: Pose, point: Point, ctx: MoveContext): void {
  ctx.drag.snapAt = null
  let step = minus(point, pose.cadera)
  if (ctx.magnet) {
    const list = surfaces(sheet)
    const caught = SNAP_J.flatMap(joint => {
      const at = pose[joint]
      const snap = at && snapPoint(list, joint, plus(at, step), thr(ctx))
      return snap ? [{ joint, snap }] : []
    }).reduce<{ joint: Joint; snap: { dx: number; dy: number; a: number } } | null>(
      (best, it) => (best && best.snap.a <= it.snap.a ? best : it),
      null,
    )
    const dot = !caught && ctx.grid && gdot(plus(pose.cadera, step))
    if (caught) {
      step = plus(step, [caught.snap.dx, caught.snap.dy])
      ctx.drag.snapAt = caught.joint
    } else if (dot) {
      step = minus(dot, pose.cadera)
      ctx.drag.snapAt = 'cadera'
    }
  }
  const all = points(pose).map(([joint]) => joint)
  const moved = moveSet(pose, all, step)
  const below = sinking(pose, moved, all)
  if (below) ctx.drag.snapAt ??= lowestJoint(moved, all)
  shift(pose, [step[0], step[1] - below])
}

/** A bone that looks shorter than this points towards the viewer. */
const SHORT = 20
/** The distance between the grid's dots. A joint that comes nearer than `GTOL` to one is caught. */
const GRID = 20
const GTOL = 7
/** The finger can go this far beyond the length of the forearm or shin before the elbow or knee follows. */
const IK_TOL = 5

/** How near a joint must come to be caught. */
export function thr({ viewWidth }: Pick<MoveContext, 'viewWidth'>): number {
  return Math.max(9, 0.035 * viewWidth)
}

/** The grid's nearest dot, if it is close enough. */
function gdot(at: Point, tolerance = GTOL): Point | null {
  const dot = at.map(value => Math.round(value / GRID) * GRID) as Point
  return distance(at, dot) < tolerance ? dot : null
}

function moveSet(pose: Pose, set: readonly Joint[], step: Point): Pose {
  const moved = { ...pose }
  for (const joint of set) moved[joint] = plus(pose[joint]!, step)
  return moved
}

function turnSet(pose: Pose, set: readonly Joint[], centre: Point, angle: number): Pose {
  const turned = { ...pose }
  for (const joint of set) {
    const at = pose[joint]!
    turned[joint] = polar(centre, distance(centre, at), angleFrom(centre, at) + angle)
  }
  return turned
}

/** Moves a joint with all that hangs on it; the bone to its parent changes its length. */
function stretch(
  sheet: FigureSheet,
  pose: Pose,
  joint: Joint,
  set: readonly Joint[],
  wanted: Point,
  ctx: MoveContext,
): void {
  const from = pose[joint]!
  let step = wanted
  if (ctx.magnet) {
    const target = plus(from, wanted)
    const snap = SNAP_J.includes(joint) && snapPoint(surfaces(sheet), joint, target, thr(ctx))
    const dot = !snap && ctx.grid && gdot(target)
    if (snap) step = plus(wanted, [snap.dx, snap.dy])
    else if (dot) step = minus(dot, from)
    if (snap || dot) ctx.drag.snapAt = joint
  }
  const moved = moveSet(pose, set, step)
  const below = sinking(pose, moved, set)
  if (below)
    ctx.drag.snapAt =
      lowestJoint(
        moved,
        set.filter(it => SNAP_J.includes(it)),
      ) ?? joint
  Object.assign(pose, moveSet(pose, set, [step[0], step[1] - below]))
}

/** Turns a joint with all that hangs on it about its parent, as far as floor and body allow. */
function turn(
  sheet: FigureSheet,
  pose: Pose,
  joint: Joint,
  set: readonly Joint[],
  parent: Point,
  point: Point,
  ctx: MoveContext,
): void {
  const from = pose[joint]!
  const length = distance(parent, from)
  const start = angleFrom(parent, from)
  const wanted = angleFrom(parent, point)
  let angle = wanted
  if (ctx.magnet) {
    const caught =
      length > 0 &&
      (surfaceAngle(sheet, joint, parent, length, wanted, ctx) ?? dotAngle(parent, length, wanted, ctx))
    if (typeof caught === 'number') {
      angle = caught
      ctx.drag.snapAt = joint
      ctx.drag.angHold = null
    } else {
      const at = (direction: number) => turnSet(pose, set, parent, direction - start)
      angle += roundAngle(sheet, at, wanted, ctx)
    }
  }
  // A bone that points at the viewer looks short. It turns only a little at a time: otherwise a trembling finger would swing
  // everything that hangs on it.
  const most = length < SHORT ? Math.min(length, distance(from, point)) / SHORT : Math.PI
  let step = clamp(wrap(angle - start), -most, most)
  // What already lies below the floor, as on some old sheets, may come up but not go deeper.
  const deepest = Math.max(0.01, depthBelowFloor(pose, set))
  const sinks = (part: number) => depthBelowFloor(turnSet(pose, set, parent, step * part), set) > deepest
  if (sinks(1)) {
    step *= largest(sinks)
    ctx.drag.snapAt = lowestJoint(turnSet(pose, set, parent, step), set)
  }
  if (!angBad(sheet, pose)) {
    const breaks = (part: number) => angBad(sheet, turnSet(pose, set, parent, step * part))
    if (breaks(1)) step *= largest(breaks)
  }
  Object.assign(pose, turnSet(pose, set, parent, step))
}

/** The largest part of a movement that is still allowed. */
function largest(forbidden: (part: number) => boolean): number {
  let [good, bad] = [0, 1]
  for (let round = 0; round < 14; round++) {
    const half = (good + bad) / 2
    if (forbidden(half)) bad = half
    else good = half
  }
  return good
}

/** The angle at which the joint touches the first surface that catches it. */
function surfaceAngle(
  sheet: FigureSheet,
  joint: Joint,
  parent: Point,
  length: number,
  wanted: number,
  ctx: MoveContext,
): number | null {
  if (!SNAP_J.includes(joint)) return null
  const candidate = polar(parent, length, wanted)
  for (const surface of surfaces(sheet)) {
    if (!beside(candidate, surface, surface.vert ? 6 : 12)) continue
    const touch = circleTouch(joint, parent, length, candidate, surface, thr(ctx))
    if (touch && beside(touch, surface, 6)) return angleFrom(parent, touch)
  }
  return null
}

/** Where the joint's circle around its parent meets the line on which it touches a surface. */
function circleTouch(
  joint: Joint,
  parent: Point,
  length: number,
  candidate: Point,
  surface: SnapSurface,
  reach: number,
): Point | null {
  const [axis, other] = surface.vert ? ([0, 1] as const) : ([1, 0] as const)
  const target = touching(joint, candidate, surface)
  const off = target - parent[axis]
  if (Math.abs(target - candidate[axis]) >= reach || Math.abs(off) > length) return null
  const half = Math.sqrt(length ** 2 - off ** 2)
  const nearer = candidate[other] < parent[other] ? -half : half
  const touch: Point = [0, 0]
  touch[axis] = target
  touch[other] = parent[other] + nearer
  return distance(touch, candidate) < reach ? touch : null
}

function dotAngle(parent: Point, length: number, wanted: number, { grid }: MoveContext): number | null {
  const dot = grid && gdot(polar(parent, length, wanted))
  return dot && Math.abs(distance(parent, dot) - length) < 4 ? angleFrom(parent, dot) : null
}

/**
 * How much further to turn so that one of the angles measured on the sheet becomes a round one, such as 90°. After that, no
 * other angle can catch the joint until this one is out of reach.
 */
function roundAngle(
  sheet: FigureSheet,
  poseAt: (direction: number) => Pose,
  wanted: number,
  ctx: MoveContext,
): number {
  if (!sheet.arcs.length) return 0
  const [before, after] = [poseAt(wanted - 3 * DEGREE), poseAt(wanted + 3 * DEGREE)]
  // Only angles that this turn changes can catch the joint.
  const changing = sheet.arcs.filter(arc => {
    const [a, b] = [arcDegF(sheet, before, arc), arcDegF(sheet, after, arc)]
    return a !== null && b !== null && Math.abs(b - a) > 2
  })
  let best: { offset: number; id: string; degrees: number } | null = null
  // Tries directions up to 3° to either side of the finger.
  for (let offset = -3; changing.length && offset <= 3; offset += 0.25) {
    const trial = poseAt(wanted + offset * DEGREE)
    for (const arc of changing) {
      const value = arcDegF(sheet, trial, arc)!
      const degrees = ANG_OK.reduce((a, b) => (Math.abs(b - value) < Math.abs(a - value) ? b : a))
      const held = ctx.drag.angHold
      if (Math.abs(degrees - value) > 0.2) continue
      if (held && (held.id !== arc.id || held.degrees !== degrees)) continue
      if (!best || Math.abs(offset) < Math.abs(best.offset)) best = { offset, id: arc.id, degrees }
    }
  }
  ctx.drag.angHold = best && { id: best.id, degrees: best.degrees }
  return (best?.offset ?? 0) * DEGREE
}

/**
 * If a hand or foot is dragged further than its forearm or shin reaches, the elbow or knee moves along, and stays bent to
 * the same side if it can. If no bend is possible, the limb stays as it is. Returns `false` if the joint is to be turned
 * instead.
 */
function ikMove(sheet: FigureSheet, pose: Pose, joint: Joint, point: Point, ctx: MoveContext): boolean {
  ctx.drag.ik = null
  const middle = PAR[joint as keyof typeof PAR]
  const [end, mid, root] = [pose[joint], pose[middle], pose[PAR[middle as keyof typeof PAR]]]
  if (!end || !mid || !root) return false
  const [a, b] = [distance(root, mid), distance(mid, end)]
  const away = distance(mid, point)
  if (away <= b + IK_TOL || a < 1 || b < 1) return false

  // Subtracts the tolerance that the pointer had to pass first: otherwise the elbow would start with a jump.
  let target = polar(mid, away - IK_TOL, angleFrom(mid, point))
  const snap = ctx.magnet && snapPoint(surfaces(sheet), joint, target, thr(ctx))
  if (snap) target = plus(target, [snap.dx, snap.dy])
  target[1] = Math.min(target[1], FLOOR - jOff(joint))
  const aim = polar(root, Math.min(distance(root, target), a + b - 0.01), angleFrom(root, target))

  // Finds step by step where the elbow or knee must be for both bones to keep their length.
  let bend = mid
  for (let round = 0; round < 8; round++) {
    bend = polar(aim, b, angleFrom(aim, bend))
    bend = polar(root, a, angleFrom(root, bend))
  }
  const reached = polar(bend, b, angleFrom(bend, aim))
  const sunk = (at: Point) => at[1] > Math.max(mid[1], FLOOR - jOff(middle)) + 0.5
  if (sunk(bend)) return false

  const bent = (at: Point): Pose => ({ ...pose, [middle]: at, [joint]: reached })
  if (angBad(sheet, bent(bend)) && !angBad(sheet, pose)) {
    // Tries to bend the limb to the other side.
    const line = angleFrom(root, reached)
    bend = polar(root, distance(root, bend), 2 * line - angleFrom(root, bend))
    if (sunk(bend) || angBad(sheet, bent(bend))) return true
  }
  Object.assign(pose, bent(bend))
  ctx.drag.ik = middle
  if (snap && distance(reached, target) < 3) ctx.drag.snapAt = joint
  return true
}

/** All that moves with the hip while the feet stay. */
const UPPER = JOINTS.filter(joint => !/^(rodilla|pie)/.test(joint))

function moveHip(sheet: FigureSheet, pose: Pose, point: Point, ctx: MoveContext): void {
  let step = minus(point, pose.cadera)
  if (ctx.magnet) {
    const snap = snapPoint(surfaces(sheet), 'cadera', point, thr(ctx))
    // The floor must not catch the hip: that of a sitting figure is closer to the floor than `jOff`, and would be lifted.
    const floor = FLOOR - jOff('cadera')
    const refused = !snap || (snap.dy !== 0 && Math.abs(point[1] + snap.dy - floor) < 0.5)
    const dot = refused && ctx.grid && gdot(point)
    if (!refused) step = plus(step, [snap.dx, snap.dy])
    else if (dot) step = minus(dot, pose.cadera)
    if (!refused || dot) ctx.drag.snapAt = 'cadera'
  }
  const upper = UPPER.filter(joint => pose[joint])
  const moved = moveSet(pose, upper, step)
  const below = sinking(pose, moved, upper)
  if (below) {
    ctx.drag.snapAt = lowestJoint(
      moved,
      upper.filter(joint => SNAP_J.includes(joint)),
    )
    step = [step[0], step[1] - below]
  }
  const poseAt = (by: Point) => {
    const after = moveSet(pose, upper, by)
    return sinking(pose, after, upper) < 0.01 ? onFeet(sheet, pose, after) : null
  }
  Object.assign(pose, slide(step, poseAt))
}

/**
 * The pose that a step leads to, or the farthest one on the way. From there the rest of the step slides along the
 * obstacle: a kneeling figure can't go down through its knee, but sits back on its heels.
 */
function slide(step: Point, poseAt: (step: Point) => Pose | null): Pose | null {
  const direct = poseAt(step)
  if (direct) return direct
  const [length, direction] = [Math.hypot(...step), angleFrom([0, 0], step)]
  const free = length * largest(part => !poseAt(polar([0, 0], length * part, direction)))
  const stop = polar([0, 0], free, direction)
  for (let turn = 5; turn < 90; turn += 5)
    for (const side of [turn, -turn]) {
      const way = (length - free) * Math.cos(side * DEGREE)
      const pose = poseAt(polar(stop, way, direction + side * DEGREE))
      if (pose) return pose
    }
  return poseAt(stop)
}
