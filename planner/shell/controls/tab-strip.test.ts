import { expect, test } from 'vitest'
import { tabSteps } from './tab-strip.ts'

test.each([
  [-80, 300, 1, 'a far swipe to the left: the next tab'],
  [80, 300, -1, 'a far swipe to the right: the one before'],
  [-60, 300, 0, 'short and slow'],
  [-30, 60, 1, 'short and quick'],
  [0, 1, 0, 'a tap'],
])('a swipe of %i px in %i ms changes the tab by %i (%s)', (distance, milliseconds, steps) => {
  expect(tabSteps(distance, 390, milliseconds)).toBe(steps)
})
