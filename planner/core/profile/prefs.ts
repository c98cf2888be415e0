import { clamp } from '../../../common/clamp.ts'
import type { ProfilePrefs } from './profile.ts'

type WithPrefs = { readonly prefs?: ProfilePrefs } | undefined

export function startViewOf(profile: WithPrefs): 'dash' | 'exlist' | 'favs' {
  const tab = profile?.prefs?.tab
  return tab === 'ex' ? 'exlist' : tab === 'fv' ? 'favs' : 'dash'
}

/** How many minutes a new block has: the number typed in the settings, from 0 to 180, or 0 if it isn't a number. */
export function defaultMinutes(prefs: ProfilePrefs | undefined): number {
  const minutes = Number.parseInt(prefs?.dur ?? '', 10)
  return Number.isNaN(minutes) ? 0 : clamp(minutes, 0, 180)
}
