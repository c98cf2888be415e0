import { expect, test } from 'vitest'
import { boxesAfter, edgeDirection, partOfFolder, reordered, rowShifts, slotAt } from './drag-geometry.ts'

const box = (x: number, y: number, height = 50) => ({ x, y, width: 100, height })

/** Cards 10 apart; the second is twice as high as the others. */
const LIST = [box(0, 0), box(0, 60, 100), box(0, 170), box(0, 230)]
const GRID = [box(0, 0), box(110, 0), box(220, 0), box(0, 60), box(110, 60)]

test.each([
  ['on their own place', LIST, [0], 50, 20, 'abcd'],
  ['on the upper half of a card', LIST, [0], 50, 190, 'bacd'],
  ['on the lower half of a card', LIST, [0], 50, 200, 'bcad'],
  ["on the edge of a high card, though another's centre is nearer", LIST, [3], 50, 62, 'adbc'],
  ['far below the list', LIST, [0], 500, 900, 'bcda'],
  ['two cards, far above the list', LIST, [1, 3], 0, -90, 'bdac'],
  ['on a later cell of a grid', GRID, [0], 20, 70, 'bcdae'],
  ['on an earlier cell of a grid', GRID, [4], 200, 10, 'aebcd'],
  ['two cards, on the last cell of a grid', GRID, [0, 2], 150, 80, 'bdeac'],
])('cards land where they are dropped: %s', (_, boxes, dragged, x, y, order) => {
  const names = [...'abcde'].slice(0, boxes.length)
  const slot = slotAt(boxes, new Set(dragged), { x, y })!
  expect(reordered(names, name => dragged.includes(names.indexOf(name)), slot).join('')).toBe(order)
})

test('there is no slot when every card is being dragged', () => {
  expect(slotAt(LIST, new Set([0, 1, 2, 3]), { x: 0, y: 0 })).toBeUndefined()
})

test('to make room, the cards of a list keep their own heights, and those of a grid change cells', () => {
  expect(boxesAfter(LIST, new Set([1]), 3).map(({ y }) => y)).toEqual([0, 180, 60, 120])
  expect(boxesAfter(GRID, new Set([4]), 2)).toEqual([GRID[0], GRID[1], GRID[3], GRID[4], GRID[2]])
})

test.each([
  [24, false, false],
  [25, true, false],
  [75, true, true],
  [76, false, true],
])('a drop at %i %% of a folder’s width: in its middle %s, in its right half %s', (x, isMiddle, isAfter) => {
  expect(partOfFolder(box(200, 0), { x: 200 + x, y: 0 })).toEqual({ isMiddle, isAfter })
})

test.each([
  [0, 2, [2, -1, -1, 0]],
  [3, 1, [0, 1, 1, -2]],
  [1, 1, [0, 0, 0, 0]],
])('dragging the folder at %i to %i shifts the row by %j', (from, slot, shifts) => {
  expect(rowShifts(4, from, slot)).toEqual(shifts)
})

test('a pointer near an edge scrolls, unless it is near both edges', () => {
  expect([69, 70, 730, 731].map(y => edgeDirection(y, 0, 800, 70))).toEqual([-1, 0, 0, 1])
  expect(edgeDirection(50, 0, 100, 70)).toBe(0)
})
