import { expect, test } from 'vitest'
import { heldHeight, nearestRest, restHeight } from './sheet-heights.ts'

test.each([
  [-40, 62, 62],
  [215, 215, 62],
  [216, 216, 368],
  [528, 528, 368],
  [529, 529, 688],
  [790, 688, 688],
])('in a view of 800, a sheet pulled to %d is held at %d and rests at %d', (pulled, held, rest) => {
  expect(heldHeight(pulled, 800)).toBe(held)
  expect(restHeight(nearestRest(held, 800), 800)).toBe(rest)
})
