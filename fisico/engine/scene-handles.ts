import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { entryOf, P } from './catalogue.ts'
import { U } from './equipment.ts'
import { DEGREE, type Point } from './points.ts'
import { SQUARE } from './scenes.ts'
import { disc, oneDecimal } from './shapes.ts'
import type { FigureItem, ParamKey } from './sheet.ts'
import type { View } from './skeleton.ts'

/** An orange point on a scene that is dragged to change one of its parameters. */
interface SceneHandle {
  k: ParamKey
  /** Where it lies from the scene's origin. */
  at: (item: FigureItem) => Point
  /** The parameter's value when the handle is dragged to `x` and `y`. */
  set: (x: number, y: number, item: FigureItem) => number
  hide?: (item: FigureItem) => boolean
}

/** A scene's handles in a view. A scene that is drawn only from the side has the same ones from the front. */
export function handlesOf(item: FigureItem, view: View): SceneHandle[] {
  const handles = HND.get(item.t)
  const list = view === 'lado' || !entryOf(item.t).f ? handles?.s : handles?.f
  return (list ?? []).filter(handle => !handle.hide?.(item))
}

/** Stores a parameter, in whole steps and within its limits. */
export function setParam(item: FigureItem, key: ParamKey, value: number): void {
  const param = entryOf(item.t).params?.find(param => param.k === key)
  if (!param || !Number.isFinite(value)) return
  item.p = { ...item.p, [key]: clamp(Math.round(value / param.step) * param.step, param.min, param.max) }
}

/** The handles with their touch zones; the one being dragged says its value. */
export function handlesSvg(item: FigureItem, view: View, dragged?: ParamKey): Markup {
  const size = item.s ?? 1
  return svg`${handlesOf(item, view).map(handle => {
    const [dx, dy] = handle.at(item)
    const at: Point = [item.x + dx * size * (item.fx ?? 1), item.y + dy * size]
    const live = handle.k === dragged
    const plus = `M${oneDecimal(at[0] - 4)} ${oneDecimal(at[1])}h8M${oneDecimal(at[0])} ${oneDecimal(at[1] - 4)}v8`
    return svg`${live ? disc(at, 10, 'var(--acc)') : disc(at, 8, 'var(--card)', ['var(--acc)', 3])}
${handle.k === 'n' && svg`<path d="${plus}" fill="none" stroke="${live ? '#ffffff' : 'var(--acc)'}" stroke-width="2" stroke-linecap="round"/>`}
${live && valueSvg(item, handle.k, at)}<circle cx="${oneDecimal(at[0])}" cy="${oneDecimal(at[1])}" r="19" fill="transparent" data-h="${handle.k}"/>`
  })}`
}

function valueSvg(item: FigureItem, key: ParamKey, [x, y]: Point): Markup {
  const param = entryOf(item.t).params!.find(param => param.k === key)!
  return svg`<text x="${oneDecimal(x)}" y="${oneDecimal(y - 18)}" text-anchor="middle" font-size="15" font-weight="700" fill="var(--acc)" stroke="var(--stg)" stroke-width="4" stroke-linejoin="round" paint-order="stroke" pointer-events="none">${param.n}: ${P(item, key)}${param.u}</text>`
}

/** A handle for a height above the floor, `x` units beside the scene's origin. */
function heightHandle(k: ParamKey, x = 0): SceneHandle {
  return { k, at: item => [x, -P(item, k) * U], set: (_, y) => -y / U }
}

/** A handle for the distance between the elements of a row; hidden if there is only one element. */
function distanceHandle(y: number): SceneHandle {
  return {
    k: 'sep',
    at: item => [P(item, 'sep') * U, y],
    set: x => x / U,
    hide: item => P(item, 'n') < 2,
  }
}

/** A handle 30 units behind the last element of a row: dragging it adds or removes elements. */
function countHandle(y: number): SceneHandle {
  const step = (item: FigureItem) => P(item, 'sep') * U
  return {
    k: 'n',
    at: item => [(P(item, 'n') - 1) * step(item) + 30, y],
    set: (x, _, item) => Math.round((x - 30) / step(item)) + 1,
  }
}

const tilt = (item: FigureItem) => P(item, 'ang') * DEGREE

const HND = new Map<string, { s: readonly SceneHandle[]; f?: readonly SceneHandle[] }>([
  [
    'e_banco',
    {
      s: [
        {
          // The end of the backrest, which is 70 units long and turns about the point (−10, −43).
          k: 'ang',
          at: item => [-10 - 70 * Math.cos(tilt(item)), -43 - 70 * Math.sin(tilt(item))],
          set: (x, y) => Math.atan2(-(y + 43), -(x + 10)) / DEGREE,
        },
      ],
      f: [
        {
          k: 'ang',
          at: item => [0, -48 - 70 * Math.sin(tilt(item))],
          set: (_, y) => Math.asin(clamp((-48 - y) / 70, 0, 1)) / DEGREE,
        },
      ],
    },
  ],
  ['e_rack', { s: [heightHandle('alt', 10)], f: [heightHandle('alt')] }],
  ['e_dominadas', { s: [heightHandle('alt')], f: [heightHandle('alt')] }],
  ['e_cajon', { s: [heightHandle('alt')], f: [heightHandle('alt')] }],
  ['e_escalon', { s: [heightHandle('alt')], f: [heightHandle('alt')] }],
  ['e_esterilla', { s: [{ k: 'len', at: item => [(P(item, 'len') * U) / 2, -3], set: x => (2 * x) / U }] }],
  ['e_goma', { s: [heightHandle('alt', 6)], f: [heightHandle('alt')] }],
  ['e_fitball', { s: [heightHandle('diam')] }],
  ['e_vallas', { s: [heightHandle('alt'), distanceHandle(6), countHandle(-10)], f: [heightHandle('alt')] }],
  ['e_conos', { s: [distanceHandle(8), countHandle(-10)] }],
  ['e_picas', { s: [distanceHandle(-100), countHandle(-100)] }],
  [
    'e_escalera',
    {
      s: [
        {
          k: 'n',
          at: item => [P(item, 'n') * SQUARE + 22, -4],
          set: x => Math.round((x - 22) / SQUARE),
        },
      ],
    },
  ],
])
