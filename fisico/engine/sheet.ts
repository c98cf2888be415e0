import { randomText } from '../../common/text.ts'
import type { Point } from './points.ts'
import { posesFor, preset } from './presets.ts'
import { build, type Hand, type Joint, type Pose, place, type Side, VIEWN, type View } from './skeleton.ts'

/** The document of the editor, a sheet ("lámina"): poses, equipment and annotations. */
export interface FigureSheet {
  id: string
  nombre: string
  /** The ground under the figure; a scene sets it. */
  suelo: Ground | null
  vista: View
  /** Where the side view faces: 1 to the right. */
  dir: Direction
  frames: Frames
  /** In painting order. */
  items: FigureItem[]
  arrows: FigureArrow[]
  texts: FigureText[]
  trails: FigureTrail[]
  arcs: FigureArc[]
  /** The example of the first visit, until somebody changes it. */
  sample?: boolean
  /** The day of the last save to the library, as "5/3/2025". */
  fecha?: string
  vcache?: ViewChangeCache
}

export type Ground = 'gym' | 'campo'
export type Direction = 1 | -1
export type Frame = 'ini' | 'fin'
export interface Frames {
  ini: Pose
  fin: Pose | null
}

/** A piece of equipment, or a scene (`esc`), turned by `r` degrees and enlarged by the factor `s`. */
export interface FigureItem {
  id: string
  /** Its kind in the catalogue. */
  t: string
  x: number
  y: number
  r?: number
  s?: number
  /** −1 when it is flipped. */
  fx?: Direction
  /** The layer that the user chose. */
  z?: 'front' | 'back'
  p?: Partial<Record<ParamKey, number>>
  esc?: boolean
  /** The joint that it hangs on, and where its origin lies from there. */
  att?: Holder | null
  ao?: Point | null
  /** Held in both hands; `att` is then the right one. */
  two?: boolean
  /** Where each hand lies along a bar, from its middle. */
  gD?: number | null
  gI?: number | null
  /** For a ball held in both hands: on which side of the line between the hands it lies. */
  cs?: Direction
  /** The user has turned it. Until then, an item on a joint is kept level or upright. */
  ru?: boolean
}

export type Holder = Hand | 'cuello' | 'cadera'
export const HOLDERS: readonly Holder[] = ['manoD', 'manoI', 'cuello', 'cadera']
export type ParamKey = 'ang' | 'alt' | 'len' | 'diam' | 'n' | 'sep'

export interface FigureArrow {
  id: string
  x1: number
  y1: number
  x2: number
  y2: number
  /** The control point of a curved arrow. */
  xc?: number
  yc?: number
  dash?: boolean
}

export interface FigureText {
  id: string
  s: string
  x: number
  y: number
}

/** The joint whose way from the start to the end pose is shown. */
type FigureTrail = Joint

/** An angle at the joint `g` of side `s`. `m` is the key in `angles.ts` of how it is measured; empty means the default. */
export interface FigureArc {
  id: string
  g: ArcGroup
  s: Side
  m: string
}
export type ArcGroup = 'rodilla' | 'cadera' | 'hombro' | 'codo'

/**
 * What a sheet remembers of the view that it had before: poses, direction, the x of equipment under the figure, and the ids
 * of held items. `conv` has the poses that the change of view made from these: if the user hasn't edited them when he
 * changes back, the old poses are restored exactly.
 */
type ViewChangeCache = Partial<
  Record<
    View,
    { frames: Frames; dir: Direction; places: Record<string, number>; held: string[]; conv: string }
  >
>

export function uid(): string {
  return randomText(7)
}

export function blank(view: View = 'lado'): FigureSheet {
  return {
    id: uid(),
    nombre: '',
    suelo: null,
    vista: view,
    dir: 1,
    frames: { ini: preset('pie', view), fin: null },
    items: [],
    arrows: [],
    texts: [],
    trails: [],
    arcs: [],
  }
}

/** What the editor shows on the first visit. */
export function sample(): FigureSheet {
  const posture = (id: string, arms: Pick<Parameters<typeof build>[0], 'aD' | 'aI'>) =>
    place(build({ ...posesFor('lado').find(pose => pose.id === id)!.d, ...arms }, true))
  return {
    ...blank(),
    nombre: 'Sentadilla goblet',
    frames: {
      ini: posture('pie', { aD: [62, -80], aI: [68, -76] }),
      fin: posture('sentadilla', { aD: [78, -50], aI: [84, -46] }),
    },
    items: [{ id: uid(), t: 'mancuerna', x: 0, y: 0, r: 90, s: 0.9, att: 'manoD' }],
    arrows: [{ id: uid(), x1: 290, y1: 110, x2: 290, y2: 190 }],
    sample: true,
  }
}

/**
 * A sheet from outside (storage, the planner, an imported copy), with everything in it checked;
 * null when it has no start pose.
 */
export function normalizeSheet(document: unknown): FigureSheet | null {
  const raw = record(document)
  const frames = record(raw?.frames)
  const ini = poseFrom(frames?.ini)
  if (!raw || !frames || !ini) return null
  return {
    id: text(raw.id) || uid(),
    nombre: text(raw.nombre),
    suelo: oneOf(raw.suelo, ['gym', 'campo']) ?? null,
    vista: oneOf(raw.vista, Object.keys(VIEWN) as View[]) ?? 'lado',
    dir: raw.dir === -1 ? -1 : 1,
    frames: { ini, fin: poseFrom(frames.fin) },
    items: records(raw.items).map(itemFrom),
    arrows: records(raw.arrows).map(arrowFrom),
    texts: records(raw.texts)
      .map(it => ({ id: idFrom(it.id), s: text(it.s).trim(), x: finite(it.x, 0), y: finite(it.y, 0) }))
      .filter(it => it.s),
    trails: [...new Set(list(raw.trails))].filter((joint): joint is Joint => TRAILS.has(joint as Joint)),
    arcs: list(raw.arcs).flatMap(arcFrom),
    ...(typeof raw.sample === 'boolean' && { sample: raw.sample }),
    ...(text(raw.fecha) && { fecha: text(raw.fecha) }),
  }
}

const ARC_GROUPS: readonly ArcGroup[] = ['codo', 'rodilla', 'hombro', 'cadera']
const PARAMS: readonly ParamKey[] = ['ang', 'alt', 'len', 'diam', 'n', 'sep']

/** The joints whose way can be shown. */
const TRAILS: ReadonlySet<Joint> = new Set<Joint>([
  ...(['cadera', 'cuello', 'cabeza'] as const),
  ...(['codo', 'mano', 'rodilla', 'pie'] as const).flatMap(stem => [
    `${stem}D` as const,
    `${stem}I` as const,
  ]),
])

const POSE_JOINTS: readonly Joint[] = [...TRAILS, 'hombroD', 'hombroI', 'caderaD', 'caderaI']

/** Older poses lack shoulders and hip joints. This puts them on the trunk's ends, where they are in the side view. */
function upgrade(pose: Pose): Pose {
  if (pose.hombroD) return pose
  const { cuello, cadera } = pose
  return Object.assign(pose, {
    hombroD: [...cuello],
    hombroI: [...cuello],
    caderaD: [...cadera],
    caderaI: [...cadera],
  })
}

function poseFrom(value: unknown): Pose | null {
  const raw = record(value)
  if (!raw) return null
  const pose: Partial<Pose> = {}
  for (const joint of POSE_JOINTS) {
    const point = pointFrom(raw[joint])
    if (point) pose[joint] = point
  }
  return pose.cadera && pose.cuello ? upgrade(pose as Pose) : null
}

function itemFrom(raw: Raw): FigureItem {
  const params = record(raw.p)
  return {
    id: idFrom(raw.id),
    t: text(raw.t),
    x: finite(raw.x, 0),
    y: finite(raw.y, 0),
    r: finite(raw.r, 0),
    s: finite(raw.s, 1) > 0 ? finite(raw.s, 1) : 1,
    ...((raw.fx === 1 || raw.fx === -1) && { fx: raw.fx }),
    ...((raw.z === 'front' || raw.z === 'back') && { z: raw.z }),
    ...(params && {
      p: Object.fromEntries(
        PARAMS.map(key => [key, finite(params[key])]).filter(([, value]) => value !== undefined),
      ),
    }),
    ...(raw.esc === true && { esc: true }),
    att: oneOf(raw.att, HOLDERS) ?? null,
    ao: pointFrom(raw.ao),
    ...(raw.two === true && { two: true }),
    gD: finite(raw.gD) ?? null,
    gI: finite(raw.gI) ?? null,
    ...((raw.cs === 1 || raw.cs === -1) && { cs: raw.cs }),
    ...(raw.ru === true && { ru: true }),
  }
}

function arrowFrom(raw: Raw): FigureArrow {
  const bend = pointFrom([raw.xc, raw.yc])
  return {
    id: idFrom(raw.id),
    x1: finite(raw.x1, 0),
    y1: finite(raw.y1, 0),
    x2: finite(raw.x2, 0),
    y2: finite(raw.y2, 0),
    ...(bend && { xc: bend[0], yc: bend[1] }),
    ...(raw.dash === true && { dash: true }),
  }
}

function arcFrom(value: unknown): FigureArc[] {
  if (typeof value === 'string') return [arcOnJoint(value)]
  const raw = record(value)
  const g = oneOf(raw?.g, ARC_GROUPS)
  return raw && g ? [{ id: idFrom(raw.id), g, s: raw.s === 'I' ? 'I' : 'D', m: text(raw.m) }] : []
}

/** Older sheets store an angle as the name of its joint only. */
function arcOnJoint(joint: string): FigureArc {
  const g = ARC_GROUPS.find(group => joint.startsWith(group)) ?? 'cadera'
  return { id: uid(), g, s: joint.endsWith('I') ? 'I' : 'D', m: '' }
}

/** Nothing refers to the ids of what lies in a sheet, so an odd one is simply replaced. */
function idFrom(value: unknown): string {
  return /^[\w-]{1,40}$/.test(text(value)) ? text(value) : uid()
}

type Raw = Record<string, unknown>

function record(value: unknown): Raw | undefined {
  return value && typeof value === 'object' && !Array.isArray(value) ? (value as Raw) : undefined
}

function list(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

function records(value: unknown): Raw[] {
  return list(value).filter(record) as Raw[]
}

function text(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

function finite(value: unknown): number | undefined
function finite(value: unknown, fallback: number): number
function finite(value: unknown, fallback?: number): number | undefined {
  const number = typeof value === 'string' ? Number.parseFloat(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : fallback
}

function pointFrom(value: unknown): Point | null {
  const [x, y] = list(value).map(it => finite(it))
  return x === undefined || y === undefined ? null : [x, y]
}

function oneOf<T>(value: unknown, allowed: readonly T[]): T | undefined {
  return allowed.find(it => it === value)
}
