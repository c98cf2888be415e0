import { boardContext } from './context.ts'
import type { BoardItem, LayerKey } from './types.ts'

/** The layers by which a coach hides and shows what is on the board: key, name, colour. */
export const LAYERS: readonly (readonly [LayerKey, string, string])[] = [
  ['gk', 'Porteros', '#F2C230'],
  ['pl', 'Compañeros', '#FFFFFF'],
  ['rv', 'Rivales', '#D8443A'],
  ['st', 'Auxiliares y staff', '#3FCB8E'],
  ['mat', 'Material', '#F28A2E'],
  ['ln', 'Flechas', '#4FC3F0'],
  ['zn', 'Zonas y texto', '#9CD35A'],
  ['ms', 'Medidas', '#C9D1CC'],
]

export function layerOf(item: BoardItem): LayerKey | null {
  switch (item.t) {
    case 'tok':
      return item.kind === 'gk' || item.kind === 'pl' || item.kind === 'rv' ? item.kind : 'st'
    case 'mat':
      return 'mat'
    case 'line':
      return item.kind === 'dim' ? 'ms' : 'ln'
    case 'meas':
      return 'ms'
    case 'zone':
    case 'text':
    case 'cone':
      return 'zn'
    default:
      return null
  }
}

/** The items outside hidden layers. For a picture of everything, paint a copy of the board without `hidden`. */
export function visibleItems(): BoardItem[] {
  const { items = [], hidden } = boardContext.board ?? {}
  return hidden?.length ? items.filter(item => !hidden.includes(layerOf(item)!)) : items
}

/** Items per layer, hidden ones included; layers without items are absent. */
export function countByLayer(): Partial<Record<LayerKey, number>> {
  const counts: Partial<Record<LayerKey, number>> = {}
  for (const item of boardContext.board?.items ?? []) {
    const layer = layerOf(item)
    if (layer) counts[layer] = (counts[layer] ?? 0) + 1
  }
  return counts
}
