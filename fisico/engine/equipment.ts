import { clamp } from '../../common/clamp.ts'
import type { Markup } from '../../common/markup.ts'
import type { Colours } from './colours.ts'
import type { Point } from './points.ts'
import type { FigureItem, Holder, ParamKey } from './sheet.ts'
import type { Joint } from './skeleton.ts'

/** One kind of equipment or scene: how it is named, held and adjusted, and how it looks from each view. */
export interface EquipmentEntry {
  n: string
  /** Its group among the tool panel's materials. */
  g?: string
  /** It can hang on a joint: on those in `attTo`, or if that is missing, on a hand, the shoulders or the hip. */
  att?: boolean
  attTo?: readonly Holder[]
  /** A hand within reach takes it, even if another joint is nearer: hanging hands lie beside the hip. */
  handsFirst?: boolean
  /** While it hangs it turns with the trunk. */
  follow?: boolean
  /**
   * How two hands hold it: anywhere along it, on its rim, together on one handle, or one at each end.
   * Hands lie up to `len` from the middle of a bar, `rad` from that of a ball, or at the ends of a band: `hw` to each side
   * of its origin, and `gy` below.
   */
  two?: 'slide' | 'ring' | 'grab' | 'span'
  len?: number
  rad?: number
  hw?: number
  gy?: number
  /** It stands on the floor. */
  floor?: boolean
  /** It is painted behind the mannequin. */
  back?: boolean
  /** It is no longer offered, but older sheets may have it. */
  hide?: boolean
  /** It is a scene (*escena*), not loose material. */
  esc?: boolean
  params?: readonly SceneParam[]
  s: EquipmentView
  f?: EquipmentView
}

/** How it looks from one side, at scale 1. Its origin is the point where it is gripped or stands. */
export interface EquipmentView {
  /** The radius that it takes around its origin. Small items get a larger zone to touch. */
  r?: OfItem<number>
  /** The distance from its origin down to its base. */
  bot?: number
  /** The view box of its tile. */
  vb?: string
  /** The box in which it is framed, if that is not simply the square around its radius. */
  fit?: OfItem<Box>
  top?: OfItem<readonly Surface[]>
  /** An elastic band, drawn from a point of the item to a joint of the mannequin. */
  band?: (item: FigureItem) => { from: Point; to: Joint }
  d: (colours: Colours, item: FigureItem) => Markup
}

/** A value, or a function that computes it from the item's parameters. */
export type OfItem<T> = T | ((item: FigureItem) => T)
export type Box = readonly [x0: number, y0: number, x1: number, y1: number]
/** A surface that joints snap to; `1` marks a bar to hold, on which a hand lies without a gap. */
export type Surface = readonly [x1: number, y1: number, x2: number, y2: number, grip?: 1]

export interface SceneParam {
  k: ParamKey
  n: string
  min: number
  max: number
  step: number
  /** The unit, written after the value. */
  u: string
  def: number
}

/** Stage units in a centimetre of a scene's parameter. */
export const U = 1.25

export function val<T>(value: OfItem<T>, item: FigureItem): T {
  return typeof value === 'function' ? (value as (item: FigureItem) => T)(item) : value
}

/** The item's value of a parameter, kept within the limits: in a sheet from outside it can be any number. */
export function paramOf(param: SceneParam, item: FigureItem): number {
  return clamp(item.p?.[param.k] ?? param.def, param.min, param.max)
}
