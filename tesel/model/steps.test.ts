import { beforeEach, expect, test } from 'vitest'
import { boardContext } from './context.ts'
import { addTokenStep, renumberStepGroups, stepGroupMembers } from './steps.ts'
import { token } from './test-items.ts'
import type { Board, LineItem, TokenItem } from './types.ts'

const person = (fields: Partial<TokenItem> = {}) => token('a', { kind: 'gk', y: 5, rot: 90, ...fields })

let board: Board
beforeEach(() => {
  board = { id: 'b', view: 'area', items: [] as Board['items'] } as Board
  boardContext.board = board
})

test('lays the next position beside the last one, with a numbered line between their rims', () => {
  const first = person({ lock: true, grp: 'g', act: 'catch', pn: 99 })
  board.items.push(first)
  const next = addTokenStep(first, 'gk', () => 4)
  expect(next).toMatchObject({ x: 4, y: 5, ps: 2, pn: 99, pg: first.pg })
  expect(['lock', 'grp', 'act'].filter(field => field in next)).toEqual([])
  expect(board.items.at(-1)).toMatchObject({
    kind: 'gk',
    n: 4,
    a1: { id: 'a', k: 'a' },
    a2: { id: next.id, k: 'a' },
  })
  // The line always leaves from the last position, whichever one was selected.
  const third = addTokenStep(first, 'plain', () => 5)
  expect(third).toMatchObject({ x: 8, ps: 3 })
  expect(board.items.at(-1)).toMatchObject({ kind: 'plain', a1: { id: next.id, k: 'a' } })
  expect((board.items.at(-1) as LineItem).n).toBeUndefined()
})

test('lays the next position to the left if there is no room on the right', () => {
  board.items.push(person({ x: 21 }))
  expect(addTokenStep(board.items[0] as TokenItem, 'none', () => 1).x).toBe(17)
  expect(board.items).toHaveLength(2)
})

test('closes gaps in the numbers, and takes a single position out of its group', () => {
  board.items.push(
    person({ id: '3', pg: 'p', ps: 3 }),
    person({ id: '1', pg: 'p', ps: 1 }),
    person({ id: 'x', pg: 'q', ps: 2 }),
  )
  renumberStepGroups()
  expect(stepGroupMembers('p').map(({ id, ps }) => [id, ps])).toEqual([
    ['1', 1],
    ['3', 2],
  ])
  expect(board.items[2]).not.toHaveProperty('pg')
})
