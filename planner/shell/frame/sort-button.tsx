import { type MouseEvent, type PointerEvent, useEffect } from 'react'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { SortedList } from '../../core/lists/sorting.ts'
import {
  getSessionStore,
  patchSessionStore,
  setListSort,
  useSessionStore,
} from '../../core/sessions/session-store.ts'
import { classes } from '../base/classes.ts'
import { SortMenu } from '../dialogs/sort-menu.tsx'
import { Icon } from '../pictures/icons.tsx'
import { ExerciseSortMenu } from './exercise-sort-menu.tsx'

/** Opens the sort menu of a list. A double tap or a long press restores the manual order, and ends the search. */
export function SortButton({ list }: { list: SortedList }) {
  const isSorted = useSessionStore(state => state.sort[list].k !== 'manual')
  const sessionMenu = useSessionStore(state => state.srtOpen)
  const exerciseMenu = useExerciseStore(state => state.srtOpen)
  const isOpen = list === 'ex' ? exerciseMenu : sessionMenu
  const toggle = () => (list === 'ex' ? patchExerciseStore : patchSessionStore)({ srtOpen: !isOpen })
  useSecondTap()

  return (
    <>
      <button
        type="button"
        className={classes('header-tool', isSorted && 'on')}
        title="Ordenar"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        {...sortButtonGestures(list)}
        onClick={event => sortButtonTap(event, list, isOpen, toggle)}
      >
        <Icon k="sr" z={22} />
      </button>
      {isOpen && (list === 'ex' ? <ExerciseSortMenu /> : <SortMenu w={list} />)}
    </>
  )
}

/** Also ends the list's search: `dq` is that of the sessions, `xq` that of the exercises. Favourites have both. */
function resetSortToManual(list: SortedList): void {
  setListSort(list, { k: 'manual', d: getSessionStore().sort[list].d })
  patchSessionStore({ srtOpen: false, ...(list !== 'ex' && { dq: '' }) })
  patchExerciseStore({ srtOpen: false, ...(list !== 'tr' && { xq: '' }) })
}

const MENU_WAITS_MS = 250
const LONG_PRESS_MS = 500
/** Once the menu is open, its backdrop covers the button. A tap there, this soon after the first, completes a double tap. */
const SECOND_TAP_MS = 400

let opening: ReturnType<typeof setTimeout> | undefined
let firstTapAt = 0
let pressing: ReturnType<typeof setTimeout> | undefined
/** Set by a long press, so that the click that follows it does nothing. */
let longPressDone = false

export function sortButtonTap(
  event: MouseEvent,
  list: SortedList,
  isOpen: boolean,
  toggle: () => void,
): void {
  event.preventDefault()
  if (longPressDone) {
    longPressDone = false
    return
  }
  if (opening !== undefined) {
    clearTimeout(opening)
    opening = undefined
    firstTapAt = 0
    resetSortToManual(list)
  } else if (isOpen) toggle()
  else {
    firstTapAt = Date.now()
    opening = setTimeout(() => {
      opening = undefined
      toggle()
    }, MENU_WAITS_MS)
  }
}

export function sortButtonGestures(list: SortedList) {
  const end = () => clearTimeout(pressing)
  return {
    onPointerDown({ pointerType }: PointerEvent) {
      longPressDone = false
      if (pointerType === 'mouse') return
      clearTimeout(pressing)
      pressing = setTimeout(() => {
        longPressDone = true
        resetSortToManual(list)
        navigator.vibrate?.(15)
      }, LONG_PRESS_MS)
    },
    onPointerUp: end,
    onPointerCancel: end,
    onPointerLeave: end,
    onContextMenu: (event: MouseEvent) => event.preventDefault(),
  }
}

/** Once the menu is open, its backdrop gets the second tap of a double tap. The menu then sends `velmar-srt-fondo`. */
function useSecondTap() {
  useEffect(() => {
    const closed = (event: Event) => {
      if (Date.now() - firstTapAt >= SECOND_TAP_MS) return
      firstTapAt = 0
      resetSortToManual((event as CustomEvent<SortedList>).detail)
    }
    window.addEventListener('velmar-srt-fondo', closed)
    return () => {
      window.removeEventListener('velmar-srt-fondo', closed)
      // Otherwise the menu could open after its screen was left, and would show at the next visit.
      clearTimeout(opening)
      opening = undefined
    }
  }, [])
}
