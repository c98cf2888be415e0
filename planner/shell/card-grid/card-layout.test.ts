import { expect, test } from 'vitest'
import { dropCard, emptyLayout, findDrop, orderCards } from './card-layout.ts'

// Two cards side by side over a wide one: a b / c
const boxes = [
  { key: 'a', left: 0, top: 0, width: 100, height: 50 },
  { key: 'b', left: 110, top: 0, width: 100, height: 50 },
  { key: 'c', left: 0, top: 60, width: 210, height: 50 },
]

test.each([
  [20, 25, 'left of a'],
  [90, 25, 'right of a'],
  [120, 49, 'left of b'],
  [30, 70, 'top of c'],
  [30, 105, 'bottom of c'],
  [105, 500, 'bottom of c'],
])('a card dropped at %i, %i lands at the %s', (x, y, expected) => {
  const drop = findDrop(x, y, boxes)
  expect(`${drop?.side} of ${drop?.key}`).toBe(expected)
})

test('a card stays where it was dropped; new and hidden cards come last', () => {
  const layout = { ...emptyLayout, o: ['gone', 'b', 'a'], h: ['h'] }
  const shown = orderCards(layout, ['a', 'b', 'c'])
  expect(shown).toEqual(['b', 'a', 'c'])
  expect(dropCard(layout, shown, 'b', { key: 'c', side: 'right' }).o).toEqual(['a', 'c', 'b', 'h'])
  expect(dropCard(layout, shown, 'c', { key: 'b', side: 'left' }).o).toEqual(['c', 'b', 'a', 'h'])
  expect(dropCard(layout, shown, 'c').o).toEqual(['b', 'a', 'c', 'h'])
})
