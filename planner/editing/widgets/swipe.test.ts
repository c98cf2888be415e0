import { expect, test } from 'vitest'
import { swipeAxis, swipeOffset, swipeStep } from './swipe.ts'

test.each([
  [8, -8, 50, undefined],
  [-13, 10, 50, 'horizontal'],
  [12, 10, 50, 'vertical'],
  [60, 0, 500, 'vertical'],
])('the direction of a finger that has moved by %d, %d px after %d ms is %s', (dx, dy, elapsed, axis) => {
  expect(swipeAxis(dx, dy, elapsed)).toBe(axis)
})

test.each([
  [-120, 900, 1],
  [120, 900, -1],
  [-88, 900, 0],
  [-50, 200, 1],
  [-50, 280, 0],
  [-30, 50, 0],
])('in a carousel 400 px wide, a swipe of %d px in %d ms goes %d slides on', (dx, elapsed, step) => {
  expect(swipeStep(dx, 400, elapsed)).toBe(step)
})

test('only a pull past an end is damped', () => {
  const offsets = [0, 1].flatMap(index => [100, -100].map(dx => Math.round(swipeOffset(dx, index, 2))))
  expect(offsets).toEqual([28, -100, 100, -28])
})
