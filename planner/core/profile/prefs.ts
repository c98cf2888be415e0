import { clamp } from '../../../common/clamp.ts'
import type { ProfilePrefs } from './profile.ts'

type WithPrefs = { readonly prefs?: ProfilePrefs } | undefined

export function startViewOf(profile: WithPrefs): 'dash' | 'exlist' | 'favs' {
  const tab = profile?.prefs?.tab
  return tab === 'ex' ? 'exlist' : tab === 'fv' ? 'favs' : 'dash'
}

/** Minutes of a new block, as typed in the settings: whole, 0 to 180, and 0 for what is no number. */
export function defaultMinutes(prefs: ProfilePrefs | undefined): number {
  const minutes = Number.parseInt(prefs?.dur ?? '', 10)
  return Number.isNaN(minutes) ? 0 : clamp(minutes, 0, 180)
}
