import { clamp } from '../../common/clamp.ts'
import { armTo } from './arms.ts'
import { glueHolds } from './grips.ts'
import { itemPos, otherH } from './holds.ts'
import { mirrorSheet } from './mirror.ts'
import { distance, middle, type Point } from './points.ts'
import { type Direction, type FigureItem, type FigureSheet, type Frame, type Frames, uid } from './sheet.ts'
import {
  BONE,
  type Hand,
  isHand,
  JOINTS,
  type Joint,
  ORDER,
  PAR,
  type Pose,
  sideOf,
  stemOf,
  type View,
} from './skeleton.ts'
import { nearSurf, surfaces } from './surfaces.ts'

/**
 * Shows a sheet from another side. Every joint keeps its height, and the known bone lengths give the depth that the old
 * view hid. The view from behind is the mirrored front view.
 */
export function changeView(sheet: FigureSheet, view: View): void {
  const to = view === 'lado' ? 'lado' : 'frente'
  if (sheet.vista === 'espalda' && view !== 'espalda') turnRound(sheet, 'frente')
  if (sheet.vista !== 'espalda' && sheet.vista !== to) elevate(sheet, to)
  if (sheet.vista !== view) turnRound(sheet, 'espalda')
}

type Elevation = 'lado' | 'frente'

/**
 * Changes between side and front view. `vcache` remembers what the new view hides: how far aside figure and equipment
 * stood, and where the figure looked. If nothing is changed in the new view, going back restores the old poses exactly.
 */
function elevate(sheet: FigureSheet, view: Elevation): void {
  const { vista, dir, frames, items } = sheet
  const kept = sheet.vcache?.[view]
  const newDir = kept?.dir ?? 1
  const places = moveSupports(sheet, view)
  const held = items.filter(item => item.att).map(({ id }) => id)
  // Items that the front view has already shown in one hand are left out: from the side, they only seem to lie in both.
  const holds =
    vista === 'lado'
      ? holdsOf(sheet).filter(({ item, other }) => !other || !kept?.held.includes(item.id))
      : []
  const isUnchanged = kept?.conv === JSON.stringify(frames)
  sheet.frames = isUnchanged ? structuredClone(kept.frames) : framesFrom(sheet, view, newDir)
  sheet.vista = view
  sheet.dir = newDir
  if (!isUnchanged) {
    keepHolds(sheet, holds)
    // The next repaint would tidy the holds. Do it before `conv` is stored: otherwise the poses would count as changed.
    glueHolds(sheet, { free: false })
  }
  sheet.vcache = { [vista]: { frames, dir, places, held, conv: JSON.stringify(sheet.frames) } }
}

/**
 * Moves the equipment that supports the figure to its last place in the new view or, in a first front view, to the figure's
 * middle. Returns where it was in the old view.
 */
function moveSupports(sheet: FigureSheet, view: Elevation): Record<string, number> {
  const kept = sheet.vcache?.[view]?.places ?? {}
  const isKnown = ({ id }: FigureItem) => view === 'lado' && kept[id] !== undefined
  const under = sheet.items.filter(item => !item.att && (isKnown(item) || isSupport(sheet, item)))
  const places = Object.fromEntries(under.map(({ id, x }) => [id, x]))
  const middle = Math.round(sheet.frames.ini.cadera[0])
  for (const item of under) item.x = kept[item.id] ?? (view === 'lado' ? item.x : middle)
  return places
}

/** The sheet's poses as the other view shows them. */
function framesFrom({ vista, dir, frames, vcache }: FigureSheet, view: Elevation, newDir: Direction): Frames {
  const kept = vcache?.[view]
  const shown = kept && (JSON.parse(kept.conv) as Frames)
  const convert = (pose: Pose, frame: Frame) => {
    // An end pose that was added in the current view began as a copy of the start pose: use what is known of that one.
    const keptFrame = kept?.frames[frame] ? frame : 'ini'
    const before = kept?.frames[keptFrame] ?? undefined
    // In a first front view, both poses stand in the same place: movement forwards doesn't show there.
    const centre = before?.cadera[0] ?? (view === 'lado' ? pose : frames.ini).cadera[0]
    const drops = new Map(ORDER.map(joint => [joint, dropOf(joint, pose, shown?.[keptFrame])]))
    const space =
      vista === 'lado'
        ? fromSide(pose, dir, before && { ...fromFront(before), drops })
        : fromFront(pose, before && { ...fromSide(before, newDir), drops })
    return project(space, view, newDir, centre)
  }
  return { ini: convert(frames.ini, 'ini'), fin: frames.fin && convert(frames.fin, 'fin') }
}

const RESTING: readonly Joint[] = ['pieD', 'pieI', 'manoD', 'manoI', 'cadera', 'cabeza']

/** Whether the figure stands, lies or leans on an item, or jumps over it. If so, they stay together in every view. */
function isSupport(sheet: FigureSheet, item: FigureItem): boolean {
  const tops = surfaces({ ...sheet, items: [item] }).slice(1)
  const { ini, fin } = sheet.frames
  return [ini, fin].some(pose =>
    RESTING.some(joint => pose?.[joint] && nearSurf(tops, joint, pose[joint], 16)),
  )
}

/** Changes between the front view and the view from behind: everything is mirrored. */
function turnRound(sheet: FigureSheet, view: View): void {
  mirrorSheet(sheet, sheet.frames.ini.cadera[0])
  sheet.vista = view
}

/** A joint in space: `l` towards the body's left, `y` the height on the screen, `z` forwards. */
interface Point3 {
  l: number
  y: number
  z: number
}
type Pose3 = { cadera: Point3 } & { [J in Joint]?: Point3 }

/**
 * The pose as the other view last showed it. `drops` says how much lower each joint lies now than then, measured from its
 * parent. It has no value if the bone looks longer or shorter than then: that joint gets a new depth, to the same side as
 * before.
 */
type Memory = Pose3 & { drops: ReadonlyMap<Joint, number | undefined> }

function dropOf(joint: keyof typeof PAR, pose: Pose, shown: Pose | null | undefined): number | undefined {
  const [it, parent, then, parentThen] = [pose[joint], pose[PAR[joint]], shown?.[joint], shown?.[PAR[joint]]]
  if (!it || !parent || !then || !parentThen) return undefined
  if (Math.abs(distance(it, parent) - distance(then, parentThen)) > 0.01) return undefined
  return it[1] - parent[1] - (then[1] - parentThen[1])
}

/** Puts a joint back where the other view had it, but lower by its value in `drops`. Returns false if it has none. */
function keepDepth(
  it: Point3,
  parent: Point3,
  before: Memory,
  joint: keyof typeof PAR,
  axis: 'l' | 'z',
): boolean {
  const drop = before.drops.get(joint)
  if (drop === undefined) return false
  const [deep, high] = [offset(before, joint, axis), offset(before, joint, 'y')]
  const room = hiddenPart(Math.max(BONE.get(joint) ?? Infinity, Math.hypot(deep, high)), high + drop, 0)
  it[axis] = parent[axis] + clamp(deep, -room, room)
  it.y = parent.y + high + drop
  return true
}

/** How far the body's sides lie from its middle. */
const HALF = new Map<Joint, number>([
  ['hombroD', 21],
  ['hombroI', 21],
  ['caderaD', 11],
  ['caderaI', 11],
])

function fromSide(pose: Pose, dir: Direction, before?: Memory): Pose3 {
  const result = toSpace(pose, ([x, y]) => ({ l: 0, y, z: (x - pose.cadera[0]) * dir }))
  for (const joint of ORDER) {
    const [it, parent, bone] = [result[joint], result[PAR[joint]], BONE.get(joint) ?? HALF.get(joint)!]
    if (!it || !parent) continue
    const s = sideOf(joint)
    const hidden = hiddenPart(bone, it.y - parent.y, it.z - parent.z)
    // If no view has shown the depth yet, limbs lean outwards; trunk and head stay in the middle.
    const outward = leaning(before, joint, 'l') || (s ? (s === 'D' ? -1 : 1) : 0)
    if (before && keepDepth(it, parent, before, joint, 'l')) continue
    // An elbow always opens outwards: pointing at the viewer, an arm would shrink into a dot. A hand whose forearm hardly
    // points at the viewer is in line with the shoulder.
    if (stemOf(joint) === 'codo') it.l = parent.l + outward * Math.max(hidden, 0.55 * bone)
    else if (isHand(joint) && hidden < 0.3 * bone) it.l = result[`hombro${s!}`]?.l ?? parent.l
    else it.l = parent.l + outward * hidden
  }
  return result
}

function fromFront(pose: Pose, before?: Memory): Pose3 {
  const result = toSpace(pose, ([x, y]) => ({ l: x - pose.cadera[0], y, z: 0 }))
  for (const joint of ORDER) {
    const [it, parent, bone] = [result[joint], result[PAR[joint]], BONE.get(joint)]
    if (!it || !parent) continue
    const hidden = bone ? hiddenPart(bone, it.y - parent.y, it.l - parent.l) : 0
    // If no view has shown the depth yet, bones lean forwards, but shins backwards, as knees bend.
    if (before && keepDepth(it, parent, before, joint, 'z')) continue
    it.z = parent.z + hidden * (leaning(before, joint, 'z') || (joint.startsWith('pie') ? -1 : 1))
  }
  return result
}

/** To which side a joint leans from its parent, 1 or -1; 0 for neither. */
function leaning(pose: Pose3 | undefined, joint: keyof typeof PAR, axis: 'l' | 'z'): number {
  const lean = offset(pose, joint, axis)
  return Math.abs(lean) > 1 ? Math.sign(lean) : 0
}

function offset(pose: Pose3 | undefined, joint: keyof typeof PAR, axis: keyof Point3): number {
  const [it, parent] = [pose?.[joint], pose?.[PAR[joint]]]
  return it && parent ? it[axis] - parent[axis] : 0
}

function toSpace(pose: Pose, point: (at: Point) => Point3): Pose3 {
  const result: Partial<Pose3> = {}
  for (const joint of JOINTS) if (pose[joint]) result[joint] = point(pose[joint])
  return result as Pose3
}

/** How far a bone leads towards or away from the viewer, from its true length and what the screen shows of it. */
function hiddenPart(bone: number, dy: number, across: number): number {
  const rest = bone ** 2 - dy ** 2 - across ** 2
  return rest > 1 ? Math.sqrt(rest) : 0
}

function project(space: Pose3, view: Elevation, dir: Direction, cx: number): Pose {
  const pose: Partial<Pose> = {}
  for (const joint of JOINTS) {
    const it = space[joint]
    if (it) pose[joint] = [cx + (view === 'lado' ? it.z * dir : it.l), it.y]
  }
  return pose as Pose
}

interface Hold {
  item: FigureItem
  /** The second hand, if it only seemed to hold the item, seen from the side. */
  other: Hand | null
}

/** A hand that is no further than this from an item seems to hold it. */
const ON_IT = 8

/** The kettlebells and dumbbells that both hands hold, or seem to hold, in the side view that is being left. */
function holdsOf({ items, frames }: FigureSheet): Hold[] {
  return items.flatMap((item): Hold[] => {
    const { t, att } = item
    if (!att || !isHand(att) || (t !== 'kettlebell' && t !== 'mancuerna')) return []
    if (item.two) return t === 'kettlebell' ? [{ item, other: null }] : []
    const other = otherH(att)
    if (t === 'mancuerna' && items.some(it => it.t === t && it.att === other)) return []
    const shared = [frames.ini, frames.fin].some(
      pose => pose?.[other] && distance(pose[other], itemPos(item, pose)) <= ON_IT,
    )
    return shared ? [{ item, other }] : []
  })
}

/** Gives each hand a dumbbell if both seemed to hold one; brings both hands together on a kettlebell. */
function keepHolds(sheet: FigureSheet, holds: readonly Hold[]): void {
  for (const { item, other } of holds) {
    if (item.t === 'mancuerna') {
      const twin = { ...structuredClone(item), id: uid(), att: other }
      sheet.items.splice(sheet.items.indexOf(item) + 1, 0, twin)
      continue
    }
    for (const pose of [sheet.frames.ini, sheet.frames.fin]) if (pose) meetOnHandle(pose)
  }
}

/** Moves both hands to the middle between them, where they lie 10 apart and don't cross. */
export function meetOnHandle(pose: Pose): void {
  const { manoD, manoI, hombroD, hombroI } = pose
  if (!manoD || !manoI || !hombroD || !hombroI) return
  const [x, y] = middle(manoD, manoI)
  const right = hombroD[0] < hombroI[0] ? -5 : 5
  armTo(pose, 'D', [x + right, y])
  armTo(pose, 'I', [x - right, y])
}
