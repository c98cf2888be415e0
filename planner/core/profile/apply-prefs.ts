import { patchExerciseStore } from '../exercises/exercise-store.ts'
import { setBlockGroupsState } from '../lists/block-groups.ts'
import { type ListSort, normalizeSort, type SortedList, type SortState, sortKeys } from '../lists/sorting.ts'
import { patchSessionStore } from '../sessions/session-store.ts'
import type { Profile } from './profile.ts'
import { setReportOptions } from './report-options.ts'

/**
 * Applies what a profile has chosen for the lists' views, the library's groups and the reports. Without a choice, views and
 * groups stay as they are, and the reports return to their defaults.
 */
export function applyProfilePrefs(profile: Pick<Profile, 'prefs'>): void {
  const { trv, exv, inf, exg } = profile.prefs ?? {}
  if (isListView(trv)) patchSessionStore({ trv })
  if (isListView(exv)) patchExerciseStore({ xv: exv })
  setReportOptions(inf)
  if (exg === 'open' || exg === 'closed') setBlockGroupsState(exg)
}

function isListView(value: unknown): value is 'list' | 'grid' {
  return value === 'list' || value === 'grid'
}

/** How each list is sorted: as the profile has chosen in its settings, else as it was last (`stored`). */
export function preferredSort({ prefs }: Pick<Profile, 'prefs'>, stored: unknown): SortState {
  const { tr, ex, fv } = normalizeSort(stored)
  const f = prefs?.favf === undefined ? {} : { f: !!prefs.favf }
  return {
    tr: { ...tr, ...chosenSort('tr', prefs?.str), ...f },
    ex: { ...ex, ...chosenSort('ex', prefs?.sex), ...f },
    fv,
  }
}

function chosenSort(list: SortedList, sort?: { readonly k: string; readonly d: string }): Partial<ListSort> {
  if (!sort || !sortKeys[list].some(({ k }) => k === sort.k)) return {}
  return { k: sort.k, d: sort.d === 'desc' ? 'desc' : 'asc' }
}
