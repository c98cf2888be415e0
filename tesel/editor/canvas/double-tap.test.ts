import { expect, test, vi } from 'vitest'
import { isDoubleTap } from './double-tap.ts'

vi.useFakeTimers()

test.each([
  ['soon after the first and near it makes a double tap', 'l', 379, 23, true],
  ['that comes too late makes no double tap', 'l', 380, 0, false],
  ['too far away makes no double tap', 'l', 100, 24, false],
  ['on something else makes no double tap', 'm', 100, 0, false],
])('a second tap %s', (_, key, later, away, double) => {
  // A tap on something else, so that the next tap counts as a first one.
  isDoubleTap('', { x: 0, y: 0 })
  isDoubleTap('l', { x: 0, y: 0 })
  vi.advanceTimersByTime(later)
  expect(isDoubleTap(key, { x: away, y: 0 })).toBe(double)
  // A third tap counts as a first one again.
  if (double) expect(isDoubleTap(key, { x: away, y: 0 })).toBe(false)
})
