import { patchExerciseStore } from '../exercises/exercise-store.ts'
import { setBlockGroupsState } from '../lists/block-groups.ts'
import { type SortedList, sortKeys } from '../lists/sorting.ts'
import { patchSessionStore, setFavouritesFilter, setListSort } from '../sessions/session-store.ts'
import type { Profile } from './profile.ts'
import { setReportOptions } from './report-options.ts'

/** Has the lists, the library's groups and the reports follow what a profile chose; the rest stays as it is. */
export function applyProfilePrefs(profile: Pick<Profile, 'prefs'>): void {
  const { trv, exv, str, sex, favf, inf, exg } = profile.prefs ?? {}
  if (isListView(trv)) patchSessionStore({ trv })
  if (isListView(exv)) patchExerciseStore({ xv: exv })
  applySort('tr', str)
  applySort('ex', sex)
  if (favf !== undefined) setFavouritesFilter(!!favf)
  setReportOptions(inf)
  if (exg === 'open' || exg === 'closed') setBlockGroupsState(exg)
}

function isListView(value: unknown): value is 'list' | 'grid' {
  return value === 'list' || value === 'grid'
}

function applySort(list: SortedList, sort: { readonly k: string; readonly d: string } | undefined): void {
  if (!sort || !sortKeys[list].some(({ k }) => k === sort.k)) return
  setListSort(list, { k: sort.k, d: sort.d === 'desc' ? 'desc' : 'asc' })
}
