import { afterEach, expect, test } from 'vitest'
import { boardContext } from './context.ts'
import { placeTokenLabels } from './labels.ts'
import * as items from './test-items.ts'
import type { Board, BoardItem, LineItem, TokenItem } from './types.ts'

const token = (id: string, x: number, y: number, more: Partial<TokenItem> = {}) =>
  items.token(id, { kind: 'gk', x, y, rot: 90, label: 'POR', ...more })
const line = (x1: number, y1: number, x2: number, y2: number, more: Partial<LineItem> = {}) =>
  items.line('l', { x1, y1, x2, y2, ...more })

function place(...items: BoardItem[]) {
  boardContext.board = { view: 'area', items } as unknown as Board
  return placeTokenLabels()
}

afterEach(() => {
  boardContext.board = null
})

test.each<[string, BoardItem[], string | undefined]>([
  ['below its person by default', [], undefined],
  ['above its person if somebody else stands below', [token('b', 0, 11, { label: '' })], 't'],
  ['above its person if a line passes below', [line(-5, 10.9, 5, 10.9)], 't'],
  [
    'beside its person if there is no room above or below',
    [line(0, 16, 0, 6, { n: 1, nt: 0.5 }), token('t', 0, 8.8, { label: '' })],
    'r',
  ],
])('a label stands %s', (_, others, side) => {
  const keeper = token('a', 0, 10)
  expect(place(keeper, ...others)).toBe(side !== undefined)
  expect(keeper.la).toBe(side)
  expect(placeTokenLabels()).toBe(false)
})

test('a label stays inside the view, and covers none that was placed before it', () => {
  const low = token('a', 0, 27)
  place(low)
  expect(low.la).toBe('t')
  const [left, right] = [token('a', 0, 10, { label: 'PORTERO1' }), token('b', 2.2, 10, { label: 'PORTERO2' })]
  place(left, right)
  expect([left.la, right.la]).toEqual([undefined, 't'])
})

test('a label that the coach has placed stays, and others make room for it', () => {
  const fixed = token('a', 0, 10, { lp: 'b' })
  const free = token('b', 0, 12.4, { la: 't' })
  expect(place(fixed, free)).toBe(true)
  expect([fixed.lp, fixed.la, free.la]).toEqual(['b', undefined, undefined])
  expect(place(fixed)).toBe(false)
})
