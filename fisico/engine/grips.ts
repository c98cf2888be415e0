import { clamp } from '../../common/clamp.ts'
import { armTo, handTo, reachOf } from './arms.ts'
import { entryOf, holdersOf } from './catalogue.ts'
import type { GripCandidate } from './drag.ts'
import { APART, itemPos, otherH, slideAxis, twoGeom, twoOn } from './holds.ts'
import type { MoveContext } from './joints.ts'
import { angleFrom, cross, DEGREE, distance, dot, middle, minus, type Point, polar } from './points.ts'
import type { FigureItem, FigureSheet, Holder } from './sheet.ts'
import { type Hand, isHand, type Pose } from './skeleton.ts'

/**
 * How hands hold equipment: they slide along a bar, sit on a ball's rim, share a handle, stretch a band; they
 * take hold when they come near and let go when they are pulled away.
 */

/** A hand takes hold of what is nearer than this. */
const NEAR = 24
/** A hand lets go when the finger that drags it is further than this from the bar or the ball's rim. */
const RAIL_OUT = 48
/** The same for a handle. */
const HANDLE_OUT = 30
/** How far a hand may slide beyond the part of a bar that is meant for hands. */
const RAIL_END = 14
/** How near to a hand a press on a held bar must be to drag the hand, not the bar. */
const PRESS_NEAR = 22
const HANDS: readonly Hand[] = ['manoD', 'manoI']

/** What a gripping hand slides on. */
export interface GripRail {
  it: FigureItem
  kind: 'slide' | 'ring' | 'grab'
  /** Held in one hand only. */
  one: boolean
  /** The item's origin on the stage. */
  C: Point
  /** The item's axis, and its rotation in degrees. */
  a: Point
  rot: number
  /** The radius of a ball or a handle. */
  R: number
  /** Where both hands lay along the axis at the press. */
  uD: number
  uI: number
}

/**
 * What a hand slides on while it is dragged: a bar, ball or handle that both hands hold, or a bar in this hand alone. Null
 * for all else, which follows the hand.
 */
export function railOf(sheet: FigureSheet, pose: Pose, hand: Hand): GripRail | null {
  const held = sheet.items.filter(item => railKind(item))
  const both = held.find(item => twoOn(item, pose))
  const it = both ?? held.find(item => isBar(item) && !item.two && item.att === hand && pose[hand])
  const kind = it && railKind(it)
  if (!it || !kind) return null
  const C = itemPos(it, pose)
  const rot = both ? twoGeom(it, pose).r : (it.r ?? 0)
  const a = axis(rot)
  const along = (at: Point | undefined) => (at ? dot(minus(at, C), a) : 0)
  const R = (entryOf(it.t).rad ?? 0) * sizeOf(it)
  return { it, kind, one: !both, C, a, rot, R, uD: along(pose.manoD), uI: along(pose.manoI) }
}

/**
 * Which hand a press on a held bar drags: the nearer one or, if both are about equally near, the one that was not dragged
 * last (`last`). Null if no hand is near, and for balls, handles and bars seen from their end. These are so small that every
 * press is near a hand: a drag moves them, and the arms with them.
 */
export function startGrip(
  { vista }: FigureSheet,
  pose: Pose,
  item: FigureItem,
  at: Point,
  last: string | null,
): Hand | null {
  if (item.esc || !isBar(item) || vista === 'lado') return null
  const gripping = twoOn(item, pose) ? HANDS : HANDS.filter(hand => hand === item.att)
  const [first, second] = gripping
    .flatMap(hand => (pose[hand] ? [{ hand, away: distance(at, pose[hand]) }] : []))
    .filter(({ away }) => away <= PRESS_NEAR)
    .sort((a, b) => a.away - b.away)
  if (!first) return null
  return second && first.hand === last && second.away - first.away < 7 ? second.hand : first.hand
}

/**
 * Slides a gripping hand towards the finger. Answers false if the finger has pulled the hand away: the item then stays
 * where it was, free or in the other hand.
 */
export function railMove(
  sheet: FigureSheet,
  pose: Pose,
  hand: Hand,
  rail: GripRail,
  finger: Point,
  ctx: MoveContext,
): boolean {
  const { it, C, a, rot } = rail
  const target = railPoint(sheet, pose, hand, rail, finger)
  if (!target) {
    const other = otherH(hand)
    it.r = snapRect(rot)
    if (rail.one) freeAt(it, C)
    else holdIn(it, other, minus(C, pose[other]!))
    return false
  }
  handTo(pose, hand, target, ctx.free)
  const landed = pose[hand]!
  if (rail.one) it.ao = minus(C, landed)
  else if (rail.kind === 'slide') {
    const g = dot(minus(landed, C), a)
    it.gD = hand === 'manoD' ? g : rail.uD
    it.gI = hand === 'manoI' ? g : rail.uI
    holdCentre(it, pose, C)
  } else it.cs = sideOfHands(it, pose, C, rail.R)
  return true
}

/** Where the finger puts the hand on its rail; null when the finger has left the rail. */
function railPoint(sheet: FigureSheet, pose: Pose, hand: Hand, rail: GripRail, finger: Point): Point | null {
  const { it, kind, C, a, R, one } = rail
  const f = minus(finger, C)
  if (kind === 'slide') {
    if (Math.abs(cross(f, a)) > RAIL_OUT) return null
    const end = (entryOf(it.t).len ?? 0) * sizeOf(it) + RAIL_END
    let u = clamp(dot(f, a), -end, end)
    if (!one && sheet.vista !== 'lado' && pose.hombroD && pose.hombroI) {
      // Seen from the front, the hands can't slide past each other: they keep the order of the shoulders.
      const ahead = dot(minus(pose.hombroD, pose.hombroI), a) > 0 === (hand === 'manoD')
      const other = hand === 'manoD' ? rail.uI : rail.uD
      u = ahead ? Math.max(u, other) : Math.min(u, other)
    }
    return onAxis(C, a, withinReach(pose, hand, C, a, u))
  }
  const away = Math.hypot(...f)
  if (Math.abs(away - R) > (kind === 'grab' ? HANDLE_OUT : RAIL_OUT)) return null
  return kind === 'grab' ? handlePoint(sheet, pose, hand, C) : rimPoint(C, R, finger)
}

/** A hand slides along a bar only as far as its arm reaches: beyond that, it would drag the bar askew. */
function withinReach(pose: Pose, hand: Hand, C: Point, a: Point, u: number): number {
  const arm = reachOf(pose, hand)
  if (!arm) return u
  // The arm reaches `half` to each side of the point of the axis that is nearest to the shoulder (`foot`).
  const shoulder = minus(arm.from, C)
  const half = Math.sqrt(arm.reach ** 2 - cross(shoulder, a) ** 2)
  const foot = dot(shoulder, a)
  return Number.isNaN(half) ? u : clamp(u, foot - half, foot + half)
}

/**
 * Looks for equipment near a free hand, and moves the hand onto it. The hand takes hold only on release, when `commitGrip`
 * gets the returned candidate.
 */
export function gripLook(sheet: FigureSheet, pose: Pose, hand: Hand, ctx: MoveContext): GripCandidate | null {
  const at = pose[hand]
  if (!at || !ctx.magnet) return null
  for (const it of sheet.items) {
    const { two } = entryOf(it.t)
    const inOther = it.att === otherH(hand)
    if (it.two || (it.att && !inOther) || (inOther && !two)) continue
    if (!holdersOf(it.t).includes(hand)) continue
    const C = itemPos(it, pose)
    const point = gripPoint(it, C, at)
    if (!point) continue
    handTo(pose, hand, point, ctx.free)
    ctx.drag.snapAt = hand
    return { it, hand, pt: pose[hand]!, C }
  }
  return null
}

/** Where on an item a hand would hold it; null unless the hand is near. */
function gripPoint(it: FigureItem, C: Point, hand: Point): Point | null {
  const { two, len, hw, rad } = entryOf(it.t)
  const f = minus(hand, C)
  if (two === 'slide' || two === 'span') {
    const a = axis(it.r)
    const half = (len ?? hw ?? 0) * sizeOf(it)
    const u = dot(f, a)
    if (Math.abs(cross(f, a)) >= NEAR || Math.abs(u) >= half + NEAR) return null
    return onAxis(C, a, clamp(u, -half, half))
  }
  const away = Math.hypot(...f)
  if (two !== 'ring') return away < NEAR ? C : null
  const R = (rad ?? 0) * sizeOf(it)
  return Math.abs(away - R) < NEAR && away > 1 ? rimPoint(C, R, hand) : null
}

/** Closes the hand around what it was released on, and returns a message for the user. */
export function commitGrip(sheet: FigureSheet, pose: Pose, grip: GripCandidate, ctx: MoveContext): string {
  const { it, hand, C } = grip
  const { two, len, rad } = entryOf(it.t)
  const other = otherH(hand)
  if (it.att !== other || !two) {
    holdIn(it, hand, minus(C, pose[hand]!))
    return 'Mano pegada'
  }
  if (two === 'slide') {
    const a = axis(it.r)
    const half = (len ?? 0) * sizeOf(it)
    handTo(pose, other, onAxis(C, a, clamp(dot(minus(pose[other]!, C), a), -half, half)), ctx.free)
    holdInBoth(it)
    it.gD = dot(minus(pose.manoD!, C), a)
    it.gI = dot(minus(pose.manoI!, C), a)
    holdCentre(it, pose, C)
  } else {
    holdInBoth(it)
    if (two === 'grab') gatherHands(sheet, pose, ctx)
    if (two === 'ring') {
      const R = (rad ?? 0) * sizeOf(it)
      handTo(pose, other, rimPoint(C, R, pose[other]!), ctx.free)
      it.cs = sideOfHands(it, pose, C, R)
    }
  }
  return 'Las dos manos pegadas'
}

/**
 * A band in both hands slips out of the hand that is pulled too far away. Call this before the hand moves, and the returned
 * function afterwards: it makes the hand let go if necessary, and returns whether it did. Null if the hands hold no band.
 */
export function twoRelease(sheet: FigureSheet, pose: Pose, hand: Hand): (() => boolean) | null {
  const it = sheet.items.find(item => twoOn(item, pose) && entryOf(item.t).two === 'span')
  if (!it) return null
  const { x, y, r } = twoGeom(it, pose)
  return () => {
    if (distance(pose.manoD!, pose.manoI!) <= 4 * (entryOf(it.t).hw ?? 0) * sizeOf(it)) return false
    const other = otherH(hand)
    it.r = snapRect(r)
    holdIn(it, other, minus([x, y], pose[other]!))
    return true
  }
}

/** Lets go of an item, which stays where it is. */
export function release(item: FigureItem, pose: Pose): void {
  const at = itemPos(item, pose)
  if (twoOn(item, pose)) item.r = snapRect(twoGeom(item, pose).r)
  freeAt(item, at)
}

/** Hangs a dropped item on the joint or in the hands that it lies near. */
export function tryAttach(sheet: FigureSheet, pose: Pose, item: FigureItem, ctx: MoveContext): boolean {
  const joint = nearAttach(pose, item, ctx.magnet)
  if (!joint) return false
  const both = nearTwo(pose, item, ctx.magnet)
  holdIn(item, joint, null)
  if (both) {
    holdInBoth(item)
    item.cs ??= -1
    if (entryOf(item.t).two === 'grab') gatherHands(sheet, pose, ctx)
  }
  return true
}

/** Whether both hands lie where they would hold the item. */
export function nearTwo(pose: Pose, item: FigureItem, magnet: boolean): boolean {
  const { two, len, hw, gy, rad } = entryOf(item.t)
  if (!two || !magnet) return false
  const size = sizeOf(item)
  const a = axis(item.r)
  return HANDS.every(hand => {
    const f = pose[hand] && minus(pose[hand], [item.x, item.y])
    if (!f) return false
    if (two === 'ring') return Math.abs(Math.hypot(...f) - (rad ?? 0) * size) < NEAR
    if (two === 'grab') return Math.hypot(...f) < NEAR
    const half = (len ?? hw ?? 0) * size
    return Math.abs(dot(f, a)) < half + NEAR && Math.abs(cross(a, f) - (gy ?? 0) * size) < NEAR
  })
}

/** Dragged material that is dropped nearer than this to a joint hangs on it. */
const DROPPED_ITEM_REACH = 26

/** The joint on which an item would hang if it were dropped now. */
export function nearAttach(pose: Pose, item: FigureItem, magnet: boolean): Holder | null {
  if (!magnet) return null
  if (nearTwo(pose, item, magnet)) return 'manoD'
  const nearest = nearestHolder(pose, item)
  return nearest && nearest.away < DROPPED_ITEM_REACH ? nearest.joint : null
}

/** New material hangs on a joint that is nearer than this. */
export const NEW_ITEM_REACH = 44

/** Of the joints that may hold an item, the nearest to it. For `handsFirst` kinds, a hand within reach comes first. */
export function nearestHolder(pose: Pose, item: FigureItem): { joint: Holder; away: number } | null {
  const holders = holdersOf(item.t).flatMap(joint =>
    pose[joint] ? [{ joint, away: distance(pose[joint], [item.x, item.y]) }] : [],
  )
  const { handsFirst } = entryOf(item.t)
  const hands = handsFirst ? holders.filter(({ joint, away }) => isHand(joint) && away < NEW_ITEM_REACH) : []
  return (hands.length ? hands : holders).reduce<{ joint: Holder; away: number } | null>(
    (best, it) => (best && best.away <= it.away ? best : it),
    null,
  )
}

/** Brings both hands onto the handle that they share. */
function gatherHands(sheet: FigureSheet, pose: Pose, ctx: Pick<MoveContext, 'free'>): void {
  const centre = middle(pose.manoD!, pose.manoI!)
  for (const hand of HANDS) {
    const point = handlePoint(sheet, pose, hand, centre)
    if (sheet.vista === 'lado') handTo(pose, hand, point, ctx.free)
    else armTo(pose, hand === 'manoD' ? 'D' : 'I', point)
  }
}

function handlePoint(sheet: FigureSheet, pose: Pose, hand: Hand, [x, y]: Point): Point {
  const gap = (sheet.vista === 'lado' ? 3 : 5) * gapDir(pose)
  return [hand === 'manoD' ? x + gap : x - gap, y]
}

/** The side of the screen on which the right hand belongs. */
function gapDir({ hombroD, hombroI }: Pose): 1 | -1 {
  return hombroD && hombroI && hombroD[0] < hombroI[0] ? -1 : 1
}

/**
 * Tidies all holds before a repaint: straightens held items and bars, and brings both hands together on a handle. What is
 * tidy stays untouched, so that repainting twice changes nothing.
 */
export function glueHolds(sheet: FigureSheet, ctx: Pick<MoveContext, 'free'>): void {
  const poses = [sheet.frames.ini, ...(sheet.frames.fin ? [sheet.frames.fin] : [])]
  for (const item of sheet.items) {
    const { two, follow } = entryOf(item.t)
    if (!item.att) continue
    // What hangs on one joint is kept level or upright, unless it turns with the trunk or the user has turned it.
    if (!item.two && !follow && !item.ru && item.r) item.r = wrapDegrees(Math.round(item.r / 90) * 90)
    if (!isHand(item.att)) continue
    if (!item.two) {
      // A single hand holds an item at its origin. Only bars, balls and bands can be held elsewhere.
      if (item.ao && Math.hypot(...item.ao) > 0.5 && (!two || two === 'grab')) item.ao = null
      continue
    }
    for (const pose of poses) {
      if (!twoOn(item, pose)) continue
      if (two === 'grab') shareHandle(sheet, pose, ctx)
      if (two === 'slide' || two === 'span') level(pose, ctx)
    }
  }
}

/** Hands that can't come together stay as they are. Else they would move a little at every repaint. */
function shareHandle(sheet: FigureSheet, pose: Pose, ctx: Pick<MoveContext, 'free'>): void {
  const apart = (at: Pose) => {
    const centre = middle(at.manoD!, at.manoI!)
    return HANDS.some(hand => distance(at[hand]!, handlePoint(sheet, at, hand, centre)) > 0.8)
  }
  settle(pose, apart, at => gatherHands(sheet, at, ctx))
}

/** Turns both hands about their middle until a bar that is nearly level or upright is exactly so. */
function level(pose: Pose, ctx: Pick<MoveContext, 'free'>): void {
  const tilt = (at: Pose) => {
    const degrees = angleFrom(at.manoI!, at.manoD!) / DEGREE
    return degrees - Math.round(degrees / 90) * 90
  }
  const off = Math.abs(tilt(pose))
  if (distance(pose.manoD!, pose.manoI!) <= APART || off > 8) return
  settle(
    pose,
    at => Math.abs(tilt(at)) > 0.25,
    at => {
      const centre = middle(at.manoD!, at.manoI!)
      const turn = -tilt(at) * DEGREE
      const goals = HANDS.map(hand =>
        polar(centre, distance(centre, at[hand]!), angleFrom(centre, at[hand]!) + turn),
      )
      HANDS.forEach((hand, i) => {
        handTo(at, hand, goals[i]!, ctx.free)
      })
    },
  )
}

/** Repeats `step` until the pose is tidy. If that takes more than 8 rounds, the pose stays as it was. */
function settle(pose: Pose, untidy: (pose: Pose) => boolean, step: (pose: Pose) => void): void {
  if (!untidy(pose)) return
  const trial = { ...pose }
  for (let round = 0; round < 8 && untidy(trial); round++) step(trial)
  if (!untidy(trial)) Object.assign(pose, trial)
}

/** A nearly upright or level angle made exactly so. */
export function snapRect(degrees: number): number {
  const straight = Math.round(degrees / 90) * 90
  return Math.abs(degrees - straight) <= 8 ? wrapDegrees(straight) : degrees
}

/** The same angle in [−180, 180). */
function wrapDegrees(degrees: number): number {
  return ((((degrees + 180) % 360) + 360) % 360) - 180
}

function freeAt(item: FigureItem, [x, y]: Point): void {
  Object.assign(item, { x: Math.round(x), y: Math.round(y), att: null, ao: null, two: false })
}

function holdIn(item: FigureItem, att: Holder, ao: Point | null): void {
  Object.assign(item, { att, ao, two: false, gD: null, gI: null })
}

function holdInBoth(item: FigureItem): void {
  Object.assign(item, { att: 'manoD', ao: null, two: true, gD: null, gI: null })
}

/** Shifts both hands' places on a bar so that its middle stays where it was. */
function holdCentre(item: FigureItem, pose: Pose, C: Point): void {
  const { x, y } = twoGeom(item, pose)
  const off = dot(minus([x, y], C), polar([0, 0], 1, slideAxis(item, pose)))
  item.gD = (item.gD ?? 0) + off
  item.gI = (item.gI ?? 0) + off
}

/** The side of the hands on which a ball must lie for its centre to stay where it was. */
function sideOfHands(item: FigureItem, pose: Pose, C: Point, R: number): 1 | -1 {
  const between = distance(pose.manoD!, pose.manoI!)
  if (between <= APART || between >= 2 * R) return item.cs ?? -1
  const away = (cs: 1 | -1) => {
    const { x, y } = twoGeom({ ...item, cs }, pose)
    return distance([x, y], C)
  }
  return away(1) < away(-1) ? 1 : -1
}

function railKind(item: FigureItem): GripRail['kind'] | null {
  const { two } = entryOf(item.t)
  return two && two !== 'span' ? two : null
}

function isBar(item: FigureItem): boolean {
  return railKind(item) === 'slide'
}

function sizeOf(item: FigureItem): number {
  return item.s ?? 1
}

function axis(degrees = 0): Point {
  return polar([0, 0], 1, degrees * DEGREE)
}

function onAxis(C: Point, a: Point, u: number): Point {
  return [C[0] + a[0] * u, C[1] + a[1] * u]
}

function rimPoint(C: Point, R: number, towards: Point): Point {
  return distance(C, towards) > 1 ? polar(C, R, angleFrom(C, towards)) : [C[0], C[1] - R]
}
