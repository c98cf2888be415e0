import { toe } from './figure-svg.ts'
import { legBetween } from './legs.ts'
import { distance, type Point } from './points.ts'
import { mixAng, toAng } from './pose-blend.ts'
import type { FigureSheet } from './sheet.ts'
import { FLOOR, type Pose, SIDES, type Side } from './skeleton.ts'
import { surfaces } from './surfaces.ts'

/**
 * The movement from the start to the end pose, as it is played and traced. The returned function gives the pose at any
 * part `u` of the way, from 0 to 1. Feet go over boxes, hurdles and cones in their way.
 */
export function movementOf(sheet: FigureSheet): (u: number) => Pose {
  const { ini, fin } = sheet.frames
  if (!fin) return () => ini
  const [start, end] = [toAng(ini), toAng(fin)]
  // The movement without lifting the feet over anything.
  const straight = (u: number) => mixAng(start, end, u, sheet.vista)
  const tops = obstacles(sheet)
  if (!tops.length) return straight

  const way = Array.from({ length: STEPS + 1 }, (_, step) => straight(step / STEPS))
  // A foot that is on the floor at both ends of the way, if only with its toes, walks past obstacles, not over them.
  const walks = (s: Side) => [ini, fin].every(pose => soleOf(sheet, pose, s).some(([, y]) => y > FLOOR - 15))
  const lifts = SIDES.map(s => (walks(s) ? 0 : liftOver(sheet, tops, way, s)))
  // If neither foot walks or stays in place, this is a jump: both are raised equally.
  if (!SIDES.some(s => walks(s) || stays(ini, fin, s))) lifts.fill(Math.max(...lifts))
  return u => {
    const pose = straight(u)
    SIDES.forEach((s, i) => {
      const foot = pose[`pie${s}`]
      const lift = arch(u) * lifts[i]!
      if (lift && foot)
        Object.assign(pose, legBetween(sheet, pose, s, pose[`cadera${s}`], [foot[0], foot[1] - lift]))
    })
    return pose
  }
}

/** 0 at both ends of the way, 1 in its middle. */
const arch = (u: number) => 4 * u * (1 - u)

/** The `y` of an obstacle's top edge at an `x`; undefined beside the obstacle. */
type Obstacle = (x: number) => number | undefined

/** A foot keeps this far from an edge. */
const ROOM = 5

function obstacles(sheet: FigureSheet): Obstacle[] {
  const tops = surfaces(sheet).slice(1)
  const cones = sheet.items.filter(({ t }) => t === 'cono')
  const over = (xa: number, xb: number, at: (x: number) => number): Obstacle => {
    return x => (x > xa - ROOM && x < xb + ROOM ? at(x) : undefined)
  }
  return [
    ...tops.filter(({ vert, grip }) => !vert && !grip).map(({ xa, xb, at }) => over(xa, xb, at)),
    ...cones.map(({ x, y, s = 1 }) => over(x - 5 * s, x + 5 * s, () => y - 28 * s)),
  ]
}

const STEPS = 24
/**
 * A foot that is further than this inside the `ROOM` around an obstacle, at the start or the end, rests on the obstacle and
 * need not clear it.
 */
const LEANS = 3

/** How far a foot must be raised in the middle of the way to clear all obstacles. */
function liftOver(sheet: FigureSheet, tops: readonly Obstacle[], way: readonly Pose[], s: Side): number {
  const soles = way.map(pose => soleOf(sheet, pose, s))
  let lift = 0
  for (const top of tops) {
    const depths = soles.map(sole => Math.max(0, ...sole.map(([x, y]) => y + ROOM - (top(x) ?? Infinity))))
    const [start, end] = [depths[0]!, depths[STEPS]!]
    if (Math.max(start, end) > LEANS) continue
    for (let step = 1; step < STEPS; step++) {
      const u = step / STEPS
      // On the way, a foot may be as deep in the obstacle as at both ends. The rest is scaled to a lift in the middle.
      lift = Math.max(lift, (depths[step]! - start - (end - start) * u) / arch(u))
    }
  }
  return lift
}

/** Both ends of a foot. */
function soleOf({ vista, dir }: FigureSheet, pose: Pose, s: Side): Point[] {
  return [pose[`pie${s}`], toe(pose, s, vista, dir)].filter(at => !!at)
}

function stays(ini: Pose, fin: Pose, s: Side): boolean {
  const [from, to] = [ini[`pie${s}`], fin[`pie${s}`]]
  return !from || !to || distance(from, to) < 10
}
