import { store } from '../engine/store.ts'
import type { FigureExportSettings } from './export-card.ts'

const KEY = 'velmar-fisico-expo3'

/** What the user chose for pictures, kept on the device. */
export const expo: FigureExportSettings = exportSettings(store.get<Stored>(KEY, {}))

export function changeExpo(change: Partial<FigureExportSettings>): void {
  Object.assign(expo, change)
  // Earlier versions read the chosen frame around the picture from `fm`: "t" is the card, the only one left.
  store.set(KEY, { ...expo, fm: 't' })
}

type Stored = { [K in keyof FigureExportSettings]?: unknown }

/** Stored settings, each checked. */
export function exportSettings({ fr, ar, bg, floor, grid, dots }: Stored): FigureExportSettings {
  return {
    fr: oneOf(['ini', 'fin', 'both', 'sup'], fr) ?? 'ini',
    ar: oneOf(['1:1', '4:3', '3:4'], ar) ?? '1:1',
    bg: bg === undefined ? 'w' : (oneOf(['w', 't', 'e'], bg) ?? 't'),
    floor: floor !== false,
    grid: grid === true,
    dots: dots === true,
  }
}

function oneOf<T extends string>(allowed: readonly T[], value: unknown): T | undefined {
  return allowed.find(it => it === value)
}
