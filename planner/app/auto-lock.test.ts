import { beforeEach, expect, test, vi } from 'vitest'
import { watchAutoLock } from './auto-lock.ts'

const MINUTE = 60_000
let page: EventTarget & { hidden: boolean }
let frames: { contentDocument: EventTarget | null }[]
const lock = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  lock.mockClear()
  frames = []
  page = Object.assign(new EventTarget(), { hidden: false, querySelectorAll: () => frames })
})

function watch(setting?: string): () => void {
  return watchAutoLock(setting, lock, page as unknown as Document)
}

function leaveFor(milliseconds: number): void {
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  vi.setSystemTime(Date.now() + milliseconds)
  page.hidden = false
  page.dispatchEvent(new Event('visibilitychange'))
}

test('the app locks after the chosen number of minutes without a touch', () => {
  const end = watch('5')
  vi.advanceTimersByTime(3 * MINUTE)
  page.dispatchEvent(new Event('scroll'))
  vi.advanceTimersByTime(4.9 * MINUTE)
  expect(lock).not.toHaveBeenCalled()
  vi.advanceTimersByTime(0.3 * MINUTE)
  expect(lock).toHaveBeenCalled()

  end()
  lock.mockClear()
  vi.advanceTimersByTime(MINUTE)
  expect(lock).not.toHaveBeenCalled()
})

test('drawing in an embedded app counts as using the planner', () => {
  const board = new EventTarget()
  watch('1')
  frames = [{ contentDocument: null }, { contentDocument: board }]
  for (let strokes = 0; strokes < 4; strokes++) {
    vi.advanceTimersByTime(0.5 * MINUTE)
    board.dispatchEvent(new Event('pointerdown'))
  }
  expect(lock).not.toHaveBeenCalled()
  vi.advanceTimersByTime(MINUTE)
  expect(lock).toHaveBeenCalled()
})

test('the touch that wakes a device after hours finds the app locked', () => {
  watch('5')
  vi.setSystemTime(Date.now() + 180 * MINUTE)
  page.dispatchEvent(new Event('pointerdown'))
  expect(lock).toHaveBeenCalled()
})

test.each([
  ['leave', 2000, false],
  ['leave', 3000, true],
  ['5', 4 * MINUTE, false],
  ['5', 5 * MINUTE, true],
  // A device corrects its clock by less than a minute. A person who sets it back further may want to avoid the lock.
  ['leave', -0.9 * MINUTE, false],
  ['leave', -2 * MINUTE, true],
  ['5', -2 * MINUTE, true],
  [undefined, 60 * MINUTE, false],
] as const)('with the setting %s, back after %i ms: locked %s', (setting, away, isLocked) => {
  watch(setting)
  leaveFor(away)
  expect(lock.mock.calls.length > 0).toBe(isLocked)
})

test('setting the clock back to when the app was left does not avoid the lock while its page stays open', () => {
  watch('leave')
  const left = Date.now()
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  vi.advanceTimersByTime(5000)
  vi.setSystemTime(left)
  page.hidden = false
  page.dispatchEvent(new Event('visibilitychange'))
  expect(lock).toHaveBeenCalled()
})

test('the setting "leave" does not lock the app while it stays open', () => {
  watch('leave')
  vi.advanceTimersByTime(60 * MINUTE)
  expect(lock).not.toHaveBeenCalled()
})
