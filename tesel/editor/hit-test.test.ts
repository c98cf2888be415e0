import { expect, test, vi } from 'vitest'
import { line, token, zone } from '../model/test-items.ts'
import { isDoubleTap, itemsInBox } from './hit-test.ts'
import { openTestBoard } from './test-board.ts'

test('a box catches people by their place, and what is large by an end, a corner or its middle', () => {
  openTestBoard(
    [
      token('in', { x: 5, y: 10 }),
      token('out', { x: 5, y: 4 }),
      token('hidden', { x: 5, y: 10, kind: 'rv' }),
      line('through', { x1: -20, x2: 30 }),
      line('past', { x1: -20, x2: 0 }),
      zone('around', { x: 5, y: 10, w: 40, h: 20 }),
      { id: 'bound', t: 'meas', kind: 'area', z: 'around' },
    ],
    { hidden: ['rv'] },
  )
  expect(itemsInBox({ x: 8, y: 12 }, { x: 2, y: 8 })).toEqual(['in', 'through', 'around'])
})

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
