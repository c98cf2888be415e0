import { expect, test } from 'vitest'
import { findItem } from '../../model/context.ts'
import { token, zone } from '../../model/test-items.ts'
import type { BoardItem } from '../../model/types.ts'
import { duplicateSelection } from './duplicate.ts'
import { selectedItems, selectItems } from './selection.ts'
import { openTestBoard } from './test-board.ts'
import { bringWithinReach } from './within-reach.ts'

test.each<[string, BoardItem[], object[]]>([
  ['a person beyond the edge comes back', [token('a', { x: 32, y: -9 })], [{ x: 24.8, y: -4.3 }]],
  [
    'a selection keeps its distances',
    [token('a', { x: 32 }), token('b', { x: 20 })],
    [{ x: 24.8 }, { x: 12.8 }],
  ],
  [
    'what is still partly in view stays',
    [zone('z', { x: 27, w: 6 }), token('a', { x: 26 })],
    [{ x: 27 }, { x: 26 }],
  ],
  ['a zone comes back whole', [zone('z', { x: 30, w: 6 })], [{ x: 21.8 }]],
  ['a zone with only a sliver in view comes back', [zone('z', { x: 28.5, w: 6 })], [{ x: 21.8 }]],
  [
    'people too far apart for the view are moved closer together',
    [token('a', { y: -20 }), token('b', { y: 40 })],
    [{ y: expect.closeTo(-3.1) }, { y: expect.closeTo(25.1) }],
  ],
])('dropped at the edge of the view: %s', (_, items, expected) => {
  openTestBoard(items)
  bringWithinReach(items)
  expect(items).toMatchObject(expected)
})

test('a copy made in a corner can be seen beside its original', () => {
  openTestBoard([token('a', { x: 25.5, y: 27 })])
  selectItems(['a'])
  duplicateSelection()
  duplicateSelection()
  expect(selectedItems()).toMatchObject([{ x: 22.3, y: 23.8 }])
  expect(findItem('a')).toMatchObject({ x: 25.5, y: 27 })
})
