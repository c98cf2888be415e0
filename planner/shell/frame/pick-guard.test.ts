import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { getExerciseStore, patchExerciseStore } from '../../core/exercises/exercise-store.ts'
import { getFolderStore, patchFolderStore } from '../../core/folders/folder-store.ts'
import { editorLeaveHook } from '../../core/profile/editor-handover.ts'
import { endPick, guardPickLeave } from './pick-guard.tsx'

const run = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  run.mockClear()
  patchExerciseStore({ xpick: undefined })
  patchCalendarStore({ cpick: undefined })
})
afterEach(() => vi.useRealTimers())

test('while nothing is being picked, other views open without a question', () => {
  guardPickLeave('settings', run)
  expect(run).toHaveBeenCalledOnce()
})

test('while a session is picked for a day, leaving the list of sessions asks first', () => {
  patchCalendarStore({ cpick: { iso: '2026-04-16', team: 'Juvenil A' } })
  guardPickLeave('cal', run)
  guardPickLeave('salir', run)
  expect(run).not.toHaveBeenCalled()
  guardPickLeave('dash', run)
  expect(run).toHaveBeenCalledOnce()
  endPick(run)
  expect(run).toHaveBeenCalledTimes(2)
  expect(getCalendarStore().cpick).toBeUndefined()
})

test('while an exercise is picked, going to the library only closes its folder; going elsewhere leaves the editor', () => {
  patchExerciseStore({ xpick: { have: [], onPick() {} } })
  patchFolderStore({ fo: { w: 'ex', id: 'f1' } })
  guardPickLeave('exlist', run)
  expect(getFolderStore().fo).toBeUndefined()

  const leave = vi.fn()
  editorLeaveHook.leave = leave
  endPick(run)
  expect(getExerciseStore().xpick).toBeUndefined()
  vi.runAllTimers()
  expect(leave).toHaveBeenCalledOnce()
  expect(run).not.toHaveBeenCalled()
  expect(editorLeaveHook.dest).toBe(run)
})
