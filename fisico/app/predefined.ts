import { type Markup, svg } from '../../common/markup.ts'
import { entryOf } from '../engine/catalogue.ts'
import { PREG } from '../engine/colours.ts'
import { fig } from '../engine/figure-svg.ts'
import { bbox, union } from '../engine/framing.ts'
import { glueHolds } from '../engine/grips.ts'
import { angleFrom, bends, distance, minus, type Point, plus, polar } from '../engine/points.ts'
import { itemSvg, sceneFixed } from '../engine/scene-svg.ts'
import { blank, type FigureItem, type FigureSheet, uid } from '../engine/sheet.ts'
import {
  build,
  CENTRE,
  FLOOR,
  type FullPose,
  L,
  ORDER,
  PAR,
  place,
  shift,
  VIEWN,
} from '../engine/skeleton.ts'
import { meetOnHandle } from '../engine/views.ts'
import { type FineZoneKey, type TypeKey, ZONF, type ZoneKey } from './classification.ts'
import type { HandOrFoot, ItemSketch, OfStart, PoseSketch, PredefinedExercise } from './exercises/exercise.ts'
import { PRE } from './predefined-list.ts'

/** A predefined exercise as the library shows it. */
export interface PredefinedCard {
  /** Its index in `PRE`. */
  i: number
  P: PredefinedExercise
  /** The sheet that the picture was made from. */
  e: FigureSheet
  t: TypeKey
  zf: FineZoneKey
  z: ZoneKey
  /** The picture, a complete `<svg>`. */
  readonly svg: Markup
  /** The small line under the name. */
  tag: string
}

let cards: readonly PredefinedCard[] | undefined

/** All cards, built on first use and kept. */
export function preAll(): readonly PredefinedCard[] {
  cards ??= PRE.map((exercise, i) => {
    const e = mkPre(exercise)
    const [t, zf] = exercise.cl
    let picture: Markup | undefined
    return {
      i,
      P: exercise,
      e,
      t,
      zf,
      z: ZONF[zf][1],
      // Painted when first seen: most cards lie behind a type or a zone that nobody opens.
      get svg() {
        picture ??= preSvg(e, i)
        return picture
      },
      tag: tagOf(e),
    }
  })
  return cards
}

/** A new sheet of an exercise, with ids of its own. */
export function mkPre(exercise: PredefinedExercise): FigureSheet {
  const { n, v = 'lado', i, f, it = [], a = [], r = [], t = [], ar = [] } = exercise
  const ini = poseOf(i, exercise)
  const items = of(it, ini).map(itemOf)
  const sheet: FigureSheet = {
    ...blank(v),
    nombre: n,
    suelo: items.some(item => item.esc) ? 'gym' : null,
    frames: { ini, fin: f ? poseOf(f, exercise, ini) : null },
    items,
    arrows: of(ar, ini).map(arrow => ({ id: uid(), ...arrow })),
    texts: t.map(([s, joint, dx, dy]) => {
      const [x, y] = ini[joint]
      return { id: uid(), s, x: Math.round(x) + dx, y: Math.round(y) + dy }
    }),
    trails: f ? [...r] : [],
    arcs: a.map(([g, s, m]) => ({ id: uid(), g, s, m })),
  }
  if (v === 'frente' && items.some(item => item.t === 'kettlebell' && item.two))
    for (const pose of [sheet.frames.ini, sheet.frames.fin]) if (pose) meetOnHandle(pose)
  // The editor also tidies the grips before it paints a sheet, and the card must show the same.
  glueHolds(sheet, { free: false })
  return sheet
}

/** Draws the end pose in front of the start pose, which is grey. */
function preSvg(sheet: FigureSheet, index: number): Markup {
  const { vista, dir, items, frames } = sheet
  const { ini, fin } = frames
  const [x, y, w, h] = fin ? union(bbox(sheet, ini), bbox(sheet, fin)) : bbox(sheet, ini)
  const held = items.filter(item => item.att).map(item => itemSvg(item, ini, PREG, null, vista))
  return svg`<svg viewBox="${x} ${y} ${w} ${Math.max(h, FLOOR + 8 - y)}" aria-hidden="true">
${fin && [...held, fig(ini, vista, dir, PREG)]}${sceneFixed(sheet, fin ?? ini, `pre-arrow-${index}`)}</svg>`
}

function tagOf({ vista, frames, items }: FigureSheet): string {
  const equipment = items.map(({ t }) => entryOf(t).n)
  const movement = frames.fin ? 'con movimiento' : 'postura fija'
  return [...new Set([VIEWN[vista], movement, ...equipment])].join(' · ')
}

function itemOf(sketch: ItemSketch): FigureItem {
  const scene = entryOf(sketch.t).esc && { esc: true }
  const x = Math.round(sketch.x ?? CENTRE)
  return { id: uid(), y: FLOOR, r: 0, s: 1, att: null, ...scene, ...sketch, x }
}

/** Builds the pose that a sketch describes. `start` is the exercise's start pose, missing while that one is built. */
function poseOf(sketch: PoseSketch, exercise: PredefinedExercise, start?: FullPose): FullPose {
  const pose = build({ hip: [CENTRE, 160], ...sketch }, exercise.v !== 'frente')
  for (const [joint, times] of Object.entries(sketch.bones ?? {})) scaleBone(pose, joint as HandOrFoot, times)
  // Puts hands and feet on the points that the sketch gives for them.
  const putOnSpots = () => {
    for (const [end, spot] of Object.entries(sketch.to ?? {})) reach(pose, end as HandOrFoot, spot(pose))
  }
  putOnSpots()
  const given = start ?? pose
  if (sketch.at) {
    const [joint, x, y] = of(sketch.at, given)
    shift(pose, [x - pose[joint][0], y - pose[joint][1]])
  } else {
    place(pose)
    const { an = 'pieD' } = 'an' in sketch ? sketch : exercise
    const aside = start && an ? start[an][0] - pose[an][0] : 0
    shift(pose, [aside + (sketch.dx ?? 0), -of(sketch.up ?? 0, given)])
  }
  for (const end of sketch.keep ?? []) reach(pose, end, given[end])
  // A foot that is kept in place may have moved its knee: a hand that lies on this knee must follow.
  if (sketch.keep) putOnSpots()
  return pose
}

/** Makes a bone longer or shorter; what hangs on its far end moves along. */
function scaleBone(pose: FullPose, joint: keyof typeof PAR, times: number): void {
  const [x, y] = minus(pose[joint], pose[PAR[joint]])
  for (const moved of ORDER)
    if (moved === joint || PAR[moved] === joint)
      pose[moved] = plus(pose[moved], [x * (times - 1), y * (times - 1)])
}

/** Moves a hand or a foot to a point, or as near as it reaches. Elbow and knee stay bent to the same side. */
function reach(pose: FullPose, end: HandOrFoot, target: Point): void {
  const middle = PAR[end]
  const root = pose[PAR[middle as keyof typeof PAR]]
  const [upper, lower] = end.startsWith('mano') ? [L.brazo, L.ante] : [L.muslo, L.tibia]
  const [one, other] = bends(root, upper, lower, target)
  const bent = distance(one, pose[middle]) <= distance(other, pose[middle]) ? one : other
  pose[middle] = bent
  pose[end] = polar(bent, lower, angleFrom(bent, target))
}

/** The value itself or, if it is a function, what that computes from the start pose. */
function of<T>(value: OfStart<T>, start: FullPose): T {
  return typeof value === 'function' ? (value as (start: FullPose) => T)(start) : value
}
