import { expect, test } from 'vitest'
import { line, token, zone } from '../../model/test-items.ts'
import { openTestBoard } from '../items/test-board.ts'
import { itemsInBox } from './hit-test.ts'

test('a selection box catches people by position, lines and zones by an end, a corner or the middle', () => {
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
