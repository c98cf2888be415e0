import { type Box, type EquipmentEntry, type EquipmentView, paramOf, val } from './equipment.ts'
import { MATERIALS } from './materials.ts'
import { OLD_EQUIPMENT } from './old-equipment.ts'
import { SCENE_ENTRIES } from './scenes.ts'
import { type FigureItem, type Ground, HOLDERS, type Holder, type ParamKey } from './sheet.ts'
import type { View } from './skeleton.ts'

/** Everything that can stand on a sheet besides the mannequin, by its kind, in the tool panel's order. */
export const CAT: ReadonlyMap<string, EquipmentEntry> = new Map([
  ...MATERIALS,
  ...OLD_EQUIPMENT,
  ...SCENE_ENTRIES,
])

const CONE = CAT.get('cono')!

/** The entry of a kind. An unknown kind counts as a cone. */
export function entryOf(kind: string): EquipmentEntry {
  return CAT.get(kind) ?? CONE
}

/** The picture of a kind in a view. A kind without a front view is always shown from the side. */
export function V(kind: string, view: View): EquipmentView {
  const entry = entryOf(kind)
  return (view !== 'lado' && entry.f) || entry.s
}

/** The radius that an item takes around its origin, at scale 1. */
export function rOf(item: FigureItem, view: View): number {
  return val(V(item.t, view).r, item) || 20
}

/** The box in which the item is framed, around its origin. */
export function fitOf(item: FigureItem, view: View): Box {
  const r = rOf(item, view)
  return val(V(item.t, view).fit, item) ?? [-r, -r, r, r]
}

/** The distance from an item's origin down to its base. */
export function botOf(item: FigureItem, view: View): number {
  return V(item.t, view).bot ?? rOf(item, view)
}

/** The value of a scene's parameter. */
export function P(item: FigureItem, key: ParamKey): number {
  const param = entryOf(item.t).params?.find(param => param.k === key)
  return param ? paramOf(param, item) : 0
}

/** The joints that a kind may hang on. */
export function holdersOf(kind: string): readonly Holder[] {
  const entry = entryOf(kind)
  return entry.att ? (entry.attTo ?? HOLDERS) : []
}

/** What an item hangs on, for hints and for the selection menu. */
export const ATT: Record<Holder, string> = {
  manoD: 'la mano',
  manoI: 'la mano',
  cuello: 'los hombros',
  cadera: 'la cadera',
}
export const ATTL: Record<Holder, string> = {
  ...ATT,
  manoD: 'la mano derecha',
  manoI: 'la mano izquierda',
}

/** A scene of the tool panel. It is put `dx` units in front of the hip in the side view, `fdx` beside it in the others. */
export interface SceneChoice {
  n: string
  t: string
  dx: number
  fdx?: number
}

/** How far from the hip a ladder, or a row of hurdles, cones or poles, begins. */
const ROW = 80

export const SCENES: readonly { g: Ground; n: string; list: readonly SceneChoice[] }[] = [
  {
    g: 'gym',
    n: 'Gimnasio',
    list: [
      { n: 'Banco', t: 'e_banco', dx: 0 },
      { n: 'Rack', t: 'e_rack', dx: 0 },
      { n: 'Dominadas', t: 'e_dominadas', dx: 0 },
      { n: 'Espaldera', t: 'e_espaldera', dx: -40 },
      { n: 'Cajón', t: 'e_cajon', dx: 85, fdx: 85 },
      { n: 'Escalón', t: 'e_escalon', dx: 80, fdx: 80 },
      { n: 'Esterilla', t: 'e_esterilla', dx: 0 },
      { n: 'Pared', t: 'e_pared', dx: -45 },
      { n: 'Goma en pared', t: 'e_goma', dx: -150 },
      { n: 'Fitball', t: 'e_fitball', dx: 80, fdx: 80 },
    ],
  },
  {
    g: 'campo',
    n: 'Campo de fútbol',
    list: [
      { n: 'Portería', t: 'e_porteria', dx: -80 },
      { n: 'Vallas', t: 'e_vallas', dx: ROW, fdx: ROW },
      { n: 'Conos', t: 'e_conos', dx: ROW, fdx: ROW },
      { n: 'Escalera', t: 'e_escalera', dx: ROW, fdx: ROW },
      { n: 'Picas', t: 'e_picas', dx: ROW, fdx: ROW },
      { n: 'Balón medicinal', t: 'balon', dx: 45, fdx: 45 },
      { n: 'Compañero con goma', t: 'e_companero', dx: -170 },
    ],
  },
]
