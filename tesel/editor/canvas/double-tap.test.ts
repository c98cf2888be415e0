import { expect, test, vi } from 'vitest'
import { isDoubleTap } from './double-tap.ts'

vi.useFakeTimers()

test.each([
  ['just in time and place', 'l', 379, 23, true],
  ['too late', 'l', 380, 0, false],
  ['too far', 'l', 100, 24, false],
  ['on something else', 'm', 100, 0, false],
])('a second tap %s', (_, key, later, away, double) => {
  isDoubleTap('', { x: 0, y: 0 })
  isDoubleTap('l', { x: 0, y: 0 })
  vi.advanceTimersByTime(later)
  expect(isDoubleTap(key, { x: away, y: 0 })).toBe(double)
  // A third one begins anew.
  if (double) expect(isDoubleTap(key, { x: away, y: 0 })).toBe(false)
})
