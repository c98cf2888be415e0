import { P, type SceneChoice } from './catalogue.ts'
import { type OfItem, U, val } from './equipment.ts'
import type { Point } from './points.ts'
import { posesFor } from './presets.ts'
import { type FigureItem, type FigureSheet, type Ground, type Holder, uid } from './sheet.ts'
import {
  build,
  copyPose,
  FLOOR,
  type Joint,
  lowest,
  type Pose,
  type PoseSpec,
  points,
  shift,
  swapSides,
  type View,
} from './skeleton.ts'

/** The posture in which the mannequin uses a scene, and the joint that holds the scene's item, if one does. */
export function scenePose(item: FigureItem, view: View): { q: Pose; att?: Holder } | null {
  const entry = SPOSE.get(item.t)
  const placement = entry && (view === 'lado' ? entry.s : (entry.f ?? entry.s))
  if (!placement) return null
  const q = localPose(placement, item, view === 'lado')
  if (view === 'espalda') {
    for (const [joint, [x, y]] of points(q)) q[joint] = [-x, y]
    swapSides(q)
  }
  const facing = view === 'lado' ? (item.fx ?? 1) : 1
  for (const [joint, [x, y]] of points(q)) q[joint] = [item.x + x * facing, FLOOR + y]
  return { q, ...(entry.att && { att: entry.att }) }
}

const BESIDE = 170

/**
 * Puts a scene of the tool panel on the sheet. With `add`, it stands beside the other scenes, and the mannequin stays as
 * it is. Otherwise it replaces them, and the mannequin takes the posture for it. `pose` is the one being edited.
 */
export function addScene(
  sheet: FigureSheet,
  pose: Pose,
  ground: Ground,
  choice: SceneChoice,
  add: boolean,
): FigureItem {
  if (!add) sheet.items = sheet.items.filter(item => !item.esc)
  const hip = pose.cadera[0]
  const item: FigureItem = {
    id: uid(),
    t: choice.t,
    x: Math.round(hip + (sheet.vista === 'lado' ? choice.dx : (choice.fdx ?? 0)) * sheet.dir),
    // A ball's origin is its middle; all other scenes stand on theirs.
    y: choice.t === 'balon' ? FLOOR - 19 : FLOOR,
    r: 0,
    s: 1,
    fx: sheet.dir,
    p: {},
    att: null,
    esc: true,
  }
  if (add) {
    const xs = [hip, ...sheet.items.filter(other => other.esc).map(other => other.x)]
    item.x = Math.round(sheet.dir === -1 ? Math.min(...xs) - BESIDE : Math.max(...xs) + BESIDE)
  } else {
    const placed = scenePose(item, sheet.vista)
    if (placed) {
      const { frames } = sheet
      frames.ini = placed.q
      if (frames.fin) frames.fin = copyPose(placed.q)
      item.att = placed.att ?? null
    }
  }
  sheet.items.unshift(item)
  sheet.suelo = ground
  return item
}

type Placement =
  /** A joint lies on a point of the scene. If its x is null, the hip is above the scene's origin. */
  | { d: PoseSpec; j: Joint; at: OfItem<readonly [x: number | null, y: number]> }
  /** The figure stands at that height, its hip at `x`. */
  | { d: PoseSpec; ground: OfItem<number>; x: number }
  /** Seen from the front, it sits at that height. */
  | { seat: OfItem<number> }

function localPose(placement: Placement, item: FigureItem, side: boolean): Pose {
  if ('seat' in placement) return seated(val(placement.seat, item))
  const pose = build(placement.d, side)
  if ('ground' in placement)
    return shift(pose, [placement.x - pose.cadera[0], val(placement.ground, item) - lowest(pose)])
  const [x, y] = val(placement.at, item)
  const joint = pose[placement.j]
  return shift(pose, [x === null ? -pose.cadera[0] : x - joint[0], y - joint[1]])
}

function seated(y: number): Pose {
  const sides = (s: 1 | -1): Record<string, Point> => {
    const name = s < 0 ? 'D' : 'I'
    return {
      [`hombro${name}`]: [21 * s, y - 76],
      [`codo${name}`]: [27 * s, y - 40],
      [`mano${name}`]: [22 * s, y - 8],
      [`cadera${name}`]: [11 * s, y],
      [`rodilla${name}`]: [20 * s, y + 14],
      [`pie${name}`]: [22 * s, -7],
    }
  }
  return { cadera: [0, y], cuello: [0, y - 76], cabeza: [0, y - 98], ...sides(-1), ...sides(1) }
}

function spec(t: number, h: number, aD: Pair, aI: Pair, lD: Pair, lI: Pair): PoseSpec {
  return { t, h, aD, aI, lD, lI }
}
type Pair = readonly [number, number]

const standing = (view: View): PoseSpec => ({ ...posesFor(view)[0]!.d, hip: [0, 0] })
/** The posture "de pie", standing, from the side and from the front. */
const [pieS, pieF] = [standing('lado'), standing('frente')]

/** Heights above the floor, as negative `y`: of a bar or a step, and of the hip of a figure that sits on a ball. */
const up = (item: FigureItem) => -P(item, 'alt') * U
const onBall = (item: FigureItem) => -P(item, 'diam') * U - 13
const besideRow = {
  s: { d: pieS, ground: 0, x: -80 },
  f: { d: pieF, ground: 0, x: -80 },
} as const

const SPOSE = new Map<string, { s: Placement; f?: Placement; att?: Holder }>([
  [
    'e_banco',
    {
      s: { d: spec(180, 180, [-92, -90], [-88, -90], [5, 85], [0, 88]), j: 'cadera', at: [25, -64] },
      f: { seat: -61 },
    },
  ],
  [
    'e_rack',
    {
      s: { d: spec(-90, -90, [120, -80], [125, -75], [88, 91], [93, 90]), ground: 0, x: -2 },
      f: { d: spec(-90, -90, [160, -100], [20, -80], [95, 90], [85, 90]), ground: 0, x: 0 },
    },
  ],
  [
    'e_dominadas',
    {
      s: {
        d: spec(-90, -90, [-80, -88], [-100, -92], [92, 90], [88, 92]),
        j: 'manoD',
        at: item => [0, up(item)],
      },
      f: {
        d: spec(-90, -90, [-115, -95], [-65, -85], [93, 90], [87, 90]),
        j: 'manoD',
        at: item => [null, up(item)],
      },
    },
  ],
  [
    'e_espaldera',
    {
      s: { d: spec(-90, -90, [-110, -100], [-105, -98], [88, 91], [93, 90]), ground: 0, x: 22 },
      f: { d: spec(-90, -90, [-110, -95], [-70, -85], [93, 90], [87, 90]), ground: 0, x: 0 },
    },
  ],
  ['e_cajon', { s: { d: pieS, ground: 0, x: -85 }, f: { d: pieF, ground: 0, x: -85 } }],
  ['e_escalon', { s: { d: pieS, ground: up, x: 0 }, f: { d: pieF, ground: up, x: 0 } }],
  [
    'e_esterilla',
    {
      s: { d: spec(180, 180, [2, 0], [-2, 0], [-50, 75], [-55, 72]), ground: -5, x: 30 },
      f: { d: pieF, ground: -5, x: 0 },
    },
  ],
  [
    'e_pared',
    {
      s: { d: spec(-90, -90, [88, 92], [92, 90], [0, 90], [2, 88]), ground: 0, x: 13 },
      f: { d: spec(-90, -90, [100, 92], [80, 88], [150, 95], [30, 85]), ground: 0, x: 0 },
    },
  ],
  [
    'e_goma',
    {
      s: { d: spec(-88, -90, [-2, 0], [4, 2], [80, 92], [100, 90]), ground: 0, x: 110 },
      f: { d: pieF, ground: 0, x: 0 },
    },
  ],
  [
    'e_fitball',
    {
      s: {
        d: spec(-88, -90, [80, 30], [85, 35], [40, 100], [44, 98]),
        j: 'cadera',
        at: item => [0, onBall(item)],
      },
      f: { seat: onBall },
    },
  ],
  [
    'e_porteria',
    {
      s: { d: spec(-75, -80, [60, -30], [70, -20], [70, 110], [80, 105]), ground: 0, x: 70 },
      f: { d: spec(-90, -90, [140, 110], [40, 70], [110, 80], [70, 100]), ground: 0, x: 0 },
    },
  ],
  ...['e_vallas', 'e_conos', 'e_escalera', 'e_picas'].map(key => [key, besideRow] as const),
  [
    'e_companero',
    {
      s: { d: spec(-70, -75, [100, 80], [80, 100], [60, 100], [115, 120]), ground: 0, x: 170 },
      f: { d: pieF, ground: 0, x: 0 },
    },
  ],
  [
    'balon',
    {
      s: { d: spec(-90, -90, [62, -80], [68, -76], [88, 91], [93, 90]), ground: 0, x: -45 },
      f: { d: spec(-90, -90, [70, -40], [110, -140], [93, 90], [87, 90]), ground: 0, x: -45 },
      att: 'manoD',
    },
  ],
])
