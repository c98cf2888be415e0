import { foldText } from '../../../common/text.ts'
import { LINE_KINDS, LINE_PAIRS, lineKindInfo, lineKindLongName, tokenKindName } from '../../model/catalog.ts'
import { MATERIALS, materialInfo } from '../../model/materials.ts'
import { lookUp } from '../../model/records.ts'
import type { UiIconKey } from '../controls/icons.ts'
import { QUICK_GROUPS, type QuickGroup } from '../items/formations.ts'

/**
 * Everything that can be placed has a tool key, "type:kind": "tok:gk", "line:dim". The idle tool is "select".
 * This file has the order of the tools in the palette, their names and the search.
 */
export type PaletteTab = 'fichas' | 'material' | 'lineas' | 'mas'

export const PALETTE_TABS: readonly { id: PaletteTab; n: string; icon: UiIconKey }[] = [
  { id: 'fichas', n: 'Fichas', icon: 'people' },
  { id: 'material', n: 'Material', icon: 'cone' },
  { id: 'lineas', n: 'Líneas', icon: 'arrow' },
  { id: 'mas', n: 'Zonas', icon: 'more' },
]

export interface ToolGroup {
  g: string
  items: readonly string[]
}

export const TOOL_CATALOGUE: Readonly<Record<PaletteTab, readonly ToolGroup[]>> = {
  fichas: [
    { g: 'Porteros', items: keys('tok', 'gk gkr gkw gka') },
    { g: 'Jugadores', items: keys('tok', 'pl rv plb') },
    { g: 'Staff', items: keys('tok', 'co cog aux') },
    { g: 'Grupos rápidos', items: Object.keys(QUICK_GROUPS).map(key => `grp:${key}`) },
  ],
  material: groupsOf('mat', MATERIALS),
  lineas: groupsOf('line', LINE_KINDS).toSpliced(-1, 0, {
    g: 'Combinaciones',
    items: Object.keys(LINE_PAIRS).map(key => `line:${key}`),
  }),
  mas: [
    { g: 'Zonas', items: ['zone:rect', 'zone:ellipse', 'zone:circle', 'cone:shot'] },
    { g: 'Medidas', items: ['line:dim', 'meas:area', 'meas:diam'] },
    { g: 'Texto', items: ['text:text'] },
  ],
}

interface ToolInfo {
  /** Type and kind. */
  t: string
  k: string
  n: string
}

export function toolInfo(key: string): ToolInfo {
  const colon = key.indexOf(':')
  const [t, k] = [key.slice(0, colon), key.slice(colon + 1)]
  return { t, k, n: toolName(t, k) }
}

/** The formation of a "grp:" tool. */
export function quickGroup(kind: string): QuickGroup | undefined {
  return lookUp(QUICK_GROUPS, kind)
}

/** The tools in which every word of the query occurs, in the order of the palette. */
export function searchTools(query: string): string[] {
  const words = foldText(query).split(/\s+/).filter(Boolean)
  return SEARCHABLE.filter(({ text }) => words.every(word => text.includes(word))).map(({ key }) => key)
}

/** What to do with the active tool; `step` counts the points of a shot cone already picked. */
export function toolHint(key: string, step: number): string {
  const { t, n } = toolInfo(key)
  if (key === 'cone:shot') return `Cono de tiro · ${CONE_STEPS[step] ?? CONE_STEPS[2]}`
  if (key === 'line:dim') return 'Medida · arrastra de un punto a otro'
  if (key === 'meas:area') return 'Área · arrastra de esquina a esquina o toca una zona'
  if (key === 'meas:diam') return 'Diámetro · arrastra desde el centro o toca una zona redonda'
  return t === 'line' || t === 'zone'
    ? `Dibujando: ${n} · arrastra en el campo`
    : `Colocando: ${n} · toca el campo`
}

const CONE_STEPS = [
  'toca el primer palo',
  'toca el segundo palo',
  'toca el balón o la ficha que tira',
] as const

const SEARCHABLE = Object.values(TOOL_CATALOGUE)
  .flat()
  .flatMap(({ g, items }) =>
    items.map(key => {
      const { t, k, n } = toolInfo(key)
      const more =
        t !== 'line' ? '' : lookUp(LINE_PAIRS, k) ? 'ida vuelta devolucion pared' : lineKindLongName(k)
      return { key, text: foldText(`${n} ${g} ${more}`) }
    }),
  )

function toolName(t: string, k: string): string {
  switch (t) {
    case 'tok':
      return tokenKindName(k)
    case 'grp':
      return quickGroup(k)?.n ?? ''
    case 'mat':
      return materialInfo(k)?.n ?? ''
    case 'line':
      return lookUp(LINE_PAIRS, k)?.n ?? lineKindInfo(k).n
    case 'cone':
      return 'Cono de tiro'
    case 'meas':
      return k === 'area' ? 'Área' : 'Diámetro'
    case 'zone':
      return k === 'rect' ? 'Zona rectangular' : k === 'circle' ? 'Zona circular' : 'Zona elíptica'
    default:
      return 'Etiqueta'
  }
}

function keys(type: string, kinds: string): string[] {
  return kinds.split(' ').map(kind => `${type}:${kind}`)
}

/** The kinds by their groups, both in the order in which the model lists them. */
function groupsOf(type: string, kinds: Readonly<Record<string, { g: string | null }>>): ToolGroup[] {
  const groups = new Map<string, string[]>()
  for (const [kind, { g }] of Object.entries(kinds))
    if (g) groups.set(g, [...(groups.get(g) ?? []), `${type}:${kind}`])
  return [...groups].map(([g, items]) => ({ g, items }))
}
