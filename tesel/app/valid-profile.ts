import { isDataImage } from '../../common/image.ts'
import { startOfText } from '../../common/text.ts'
import type { BoardProfile } from '../model/types.ts'

/** A coach's profile as it comes from outside: the device's storage, a backup file, the planner. */

/** The choices of a coach that the planner keeps, with their defaults. */
export const prefDefaults = {
  defView: 'area',
  defGrid: 0,
  autoNum: true,
  exportBg: 'dark',
  exportHeader: false,
  exportLegend: true,
  exportLegPos: 'field',
  exportMeasures: true,
  exportHidden: false,
  exportZoom: false,
} as const satisfies Partial<BoardProfile>

export type BoardPrefs = Partial<Pick<BoardProfile, keyof typeof prefDefaults>>

/** The preferences in `prefDefaults` that have a valid value; anything else is left out. */
export function validatePrefs(value: unknown): BoardPrefs {
  const given = (typeof value === 'object' && value) || {}
  const prefs: Record<string, unknown> = {}
  for (const [key, byDefault] of Object.entries(prefDefaults)) {
    const pref = (given as Record<string, unknown>)[key]
    if (typeof pref !== typeof byDefault || !(CHOICES[key]?.includes(pref) ?? true)) continue
    prefs[key] = typeof pref === 'string' ? pref.slice(0, 20) : pref
  }
  return prefs as BoardPrefs
}

const CHOICES: Partial<Record<string, readonly unknown[]>> = {
  exportBg: ['dark', 'light'],
  defGrid: [0, 1, 2, 5],
}

/** The name, club and crest that the header of exported pictures shows. */
export function validIdentity(value: unknown): Pick<BoardProfile, 'name' | 'club' | 'crest'> {
  const { name, club, crest } = Object(value) as Record<string, unknown>
  return { name: cutText(name, 80), club: cutText(club, 80), crest: isDataImage(crest) ? crest : '' }
}

/** The valid fields of a profile; missing or invalid ones are left out. */
export function validProfile(value: unknown): Partial<BoardProfile> {
  const { crestOrig, lastBackup } = Object(value) as Record<string, unknown>
  return {
    ...validatePrefs(value),
    ...Object.fromEntries(Object.entries(validIdentity(value)).filter(([, text]) => text)),
    ...(isDataImage(crestOrig) && { crestOrig }),
    ...(Number.isFinite(lastBackup) && { lastBackup: lastBackup as number }),
  }
}

/** The beginning of a text; empty for any other value. */
export function cutText(value: unknown, length: number): string {
  return typeof value === 'string' ? startOfText(value, length) : ''
}
