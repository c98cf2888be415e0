import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { patchExerciseStore } from '../../core/exercises/exercise-store.ts'
import { getSessionStore, patchSessionStore, setListSort } from '../../core/sessions/session-store.ts'
import { sortButtonGestures, sortButtonTap } from './sort-button.tsx'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** The button as it behaves with a session list sorted by name and searched. */
function sortButton() {
  setListSort('tr', { k: 'name', d: 'desc' })
  patchSessionStore({ dq: 'salida', srtOpen: false })
  patchExerciseStore({ xq: 'salida' })
  const event = { preventDefault() {} } as Parameters<typeof sortButtonTap>[0]
  const isOpen = () => getSessionStore().srtOpen
  return {
    tap: () => sortButtonTap(event, 'tr', isOpen(), () => patchSessionStore({ srtOpen: !isOpen() })),
    state: () => {
      const { sort, dq, srtOpen } = getSessionStore()
      return [sort.tr.k, dq, srtOpen ? 'open' : 'closed'].join(' ')
    },
  }
}

test('the sort button opens its menu a moment later; a second tap meanwhile goes back to the order by hand', () => {
  const { tap, state } = sortButton()
  tap()
  vi.advanceTimersByTime(250)
  expect(state()).toBe('name salida open')
  tap()
  expect(state()).toBe('name salida closed')
  tap()
  vi.advanceTimersByTime(150)
  tap()
  vi.advanceTimersByTime(1000)
  expect(state()).toBe('manual  closed')
})

test('a long press of a finger goes back to the order by hand, and the click that ends it does nothing', () => {
  vi.stubGlobal('navigator', {})
  const { tap, state } = sortButton()
  const { onPointerDown, onPointerUp } = sortButtonGestures('tr')
  const press = (pointerType: string) => onPointerDown({ pointerType } as Parameters<typeof onPointerDown>[0])
  press('mouse')
  vi.advanceTimersByTime(600)
  expect(state()).toBe('name salida closed')
  press('touch')
  vi.advanceTimersByTime(600)
  onPointerUp()
  tap()
  vi.advanceTimersByTime(600)
  expect(state()).toBe('manual  closed')

  // Some browsers end a long press without a click: the next click, of a mouse, must not be ignored in its place.
  press('touch')
  vi.advanceTimersByTime(600)
  onPointerUp()
  press('mouse')
  tap()
  vi.advanceTimersByTime(600)
  expect(state()).toBe('manual  open')
  vi.unstubAllGlobals()
})
