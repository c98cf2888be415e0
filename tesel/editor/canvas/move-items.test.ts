import { expect, test } from 'vitest'
import { deepClone } from '../../model/records.ts'
import { cone, line, token, zone } from '../../model/test-items.ts'
import type { BoardItem, Point } from '../../model/types.ts'
import { openTestBoard } from '../items/test-board.ts'
import { moveItem, moveItems } from './move-items.ts'

/** Moves the first item by `x` and `y` metres. Ten pixels are a metre here, which decides how near items snap. */
function move(items: BoardItem[], x: number, y: number, grid?: number) {
  openTestBoard(items, grid ? { grid } : {})
  const rest = moveItem(items[0]!, deepClone(items[0]!), { x, y })
  return { item: items[0]!, rest }
}

test('a person lines up with others, else with the grid', () => {
  const beside = move([token('a'), token('b', { x: 9, y: 3 })], 8.5, 5.3)
  expect([beside.item, beside.rest.found]).toMatchObject([{ x: 9, y: 15.3 }, 'x9.00'])
  expect(move([token('a', { x: 1 })], 6.2, 5.3, 2).item).toMatchObject({ x: 8, y: 16 })
})

test('a person’s two positions snap together, and only then have their numbers in the same corner', () => {
  const items = [token('a', { pg: 'p', ps: 1 }), token('b', { x: 9, y: 3, pg: 'p', ps: 2, sc: 'br' })]
  openTestBoard(items)
  const copy = deepClone(items[0]!)
  moveItem(items[0]!, copy, { x: 8, y: -8 })
  expect(items[0]).toMatchObject({ x: 9, y: 3, sc: 'br' })
  moveItem(items[0]!, copy, { x: 5, y: 5 })
  expect(items[0]).not.toHaveProperty('sc')
})

test('people snap to the bisector of a shot cone (from shooter to goal), except for its shooter', () => {
  const shooter = token('s', { x: 0, y: 20 })
  expect(move([token('a', { x: 5 }), cone('c'), shooter], -4, 0)).toMatchObject({
    item: { x: 0 },
    rest: { found: 'bis' },
  })
  expect(move([shooter, cone('c'), token('a', { x: 8 })], 1.2, 0).rest.found).not.toBe('bis')
})

test('a moved line is untied, and then tied again by the end that is nearer to an anchor', () => {
  const tied = line('l', { a1: { id: 'gone', k: 1 }, pts: [{ x: 5, y: 8 }] })
  const { item } = move([tied, token('a', { x: 20, y: 14 })], 9.6, 4.1)
  // Its end meets the rim of the token.
  expect(item).toMatchObject({
    x1: 9.33,
    y1: 14,
    x2: 19.33,
    y2: 14,
    a2: { id: 'a', k: 6 },
    pts: [{ x: 14.33, y: 12 }],
  })
  expect(item).not.toHaveProperty('a1')
})

test('a zone’s corner snaps to the corner of another zone', () => {
  const { item } = move([zone('z'), zone('y', { x: 10, y: 20 })], 5.5, 8.4)
  expect(item).toMatchObject({ x: 6, y: 18 })
})

test('items moved together keep their distances; the one under the finger falls on the grid', () => {
  const items = [token('a', { x: 3, y: 13 }), line('l', { cx: 5, cy: 5 }), zone('z', { x: 15, y: 20 })]
  openTestBoard(items, { grid: 5 })
  const by: Point = { x: 1.8, y: 2.4 }
  moveItems(items, deepClone(items), by, 0)
  expect(items).toMatchObject([
    { x: 5, y: 15 },
    { x1: 2, y1: 12, cx: 7, cy: 7 },
    { x: 17, y: 22 },
  ])
})
