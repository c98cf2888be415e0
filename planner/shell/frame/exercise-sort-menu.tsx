import {
  getExerciseStore,
  patchExerciseStore,
  useExerciseStore,
} from '../../core/exercises/exercise-store.ts'
import { type ListSort, sortKeys } from '../../core/lists/sorting.ts'
import { setListSort } from '../../core/sessions/session-store.ts'
import { defaultDirection, SortPanel } from '../dialogs/sort-menu.tsx'

/** The sort menu of the exercise library. Its presses never lead back to the order by hand. */
export function ExerciseSortMenu() {
  const sort = useExerciseStore(state => state.sort.ex)
  return (
    <SortPanel
      keys={sortKeys.ex}
      sort={sort}
      onPress={key => setListSort('ex', sortAfterPress(getExerciseStore().sort.ex, key))}
      onClose={() => {
        patchExerciseStore({ srtOpen: false })
        window.dispatchEvent(new CustomEvent('velmar-srt-fondo', { detail: 'ex' }))
      }}
    />
  )
}

function sortAfterPress(sort: ListSort, key: string): Pick<ListSort, 'k' | 'd'> {
  if (sort.k !== key) return { k: key, d: defaultDirection(key) }
  return { k: key, d: sort.d === 'asc' ? 'desc' : 'asc' }
}
