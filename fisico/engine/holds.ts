import { entryOf } from './catalogue.ts'
import { angleFrom, DEGREE, distance, type Point, plus, polar } from './points.ts'
import type { FigureItem } from './sheet.ts'
import type { Hand, Pose } from './skeleton.ts'

/** Where held equipment lies: on one joint, or between both hands. */

export const otherH = (hand: Hand): Hand => (hand === 'manoD' ? 'manoI' : 'manoD')

/** Hands closer than this count as lying on each other: they give no direction. */
export const APART = 16

/** Whether the item is held in both hands. */
export function twoOn(item: FigureItem, pose: Pose): boolean {
  return !!(item.two && pose.manoD && pose.manoI && entryOf(item.t).two)
}

/** The stage point of an item's origin. */
export function itemPos(item: FigureItem, pose: Pose): Point {
  if (twoOn(item, pose)) {
    const { x, y } = twoGeom(item, pose)
    return [x, y]
  }
  const joint = item.att && pose[item.att]
  if (!joint) return [item.x, item.y]
  return item.ao ? plus(joint, item.ao) : [...joint]
}

interface HoldGeometry {
  x: number
  y: number
  /** In degrees. */
  r: number
  /** How far the picture is stretched between the hands. */
  sx: number
}

/** How an item lies in both hands. */
export function twoGeom(item: FigureItem, pose: Pose): HoldGeometry {
  const entry = entryOf(item.t)
  const [right, left] = [pose.manoD!, pose.manoI!]
  const size = item.s ?? 1
  const turn = item.r ?? 0
  const between = distance(right, left)
  const apart = between > APART
  const middle: Point = [(right[0] + left[0]) / 2, (right[1] + left[1]) / 2]
  const lying = (at: Point, r: number, sx = 1): HoldGeometry => ({ x: at[0], y: at[1], r, sx })

  // Both hands lie on the rim of a ball. So its centre is beside the middle between them, on the side `cs`.
  if (entry.two === 'ring') {
    const radius = (entry.rad ?? 0) * size
    const off = apart && between / 2 < radius ? Math.sqrt(radius ** 2 - (between / 2) ** 2) : 0
    const across = apart ? angleFrom(left, right) + Math.PI / 2 : Math.PI / 2
    return lying(polar(middle, (item.cs ?? -1) * off, across), turn)
  }
  if (entry.two === 'grab') return lying(middle, turn)

  if (entry.two === 'span') {
    const hang = (entry.gy ?? 0) * size
    const tilt = apart ? upright(angleFrom(left, right)) : 0
    const stretch = apart ? Math.max(0.35, between / (2 * (entry.hw ?? 1))) : 1
    return lying(polar(middle, -hang, tilt + Math.PI / 2), tilt / DEGREE, stretch / size)
  }

  // Each hand lies at a distance of its own from the middle of a bar (`gD`, `gI`).
  const axis = slideAxis(item, pose)
  const { gD, gI } = grips(item, between)
  return lying(polar(middle, -(gD + gI) / 2, axis), apart ? upright(axis) / DEGREE : turn)
}

/** The direction along which the hands' places on a bar are measured. */
export function slideAxis(item: FigureItem, pose: Pose): number {
  const [right, left] = [pose.manoD!, pose.manoI!]
  const between = distance(right, left)
  if (between <= APART) return (item.r ?? 0) * DEGREE
  const { gD, gI } = grips(item, between)
  return gD >= gI ? angleFrom(left, right) : angleFrom(right, left)
}

function grips(item: FigureItem, between: number): { gD: number; gI: number } {
  return { gD: item.gD ?? between / 2, gI: item.gI ?? -between / 2 }
}

/**
 * A line's direction in (−90°, 90°], the same from either end. Seen from the front, the right hand is on the left of the
 * screen: with the direction from hand to hand, a rope would hang upwards.
 */
function upright(angle: number): number {
  const half = angle / Math.PI
  return (half - Math.ceil(half - 0.5)) * Math.PI
}
