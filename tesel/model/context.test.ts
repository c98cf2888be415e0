import { afterEach, expect, test } from 'vitest'
import { boardContext, findItem, viewUnit, withBoard } from './context.ts'
import type { Board } from './types.ts'

const board = (view: string) => ({ id: view, view, items: [] as unknown[] }) as Board

afterEach(() => {
  boardContext.board = null
})

test('`withBoard` restores the board on screen after its task, even if that fails', async () => {
  const [shown, other] = [board('medio'), board('tres')]
  boardContext.board = shown
  expect(withBoard(other, viewUnit)).toBe(1.55)
  expect(boardContext.board).toBe(shown)
  expect(() =>
    withBoard(other, () => {
      throw new Error('no')
    }),
  ).toThrow('no')
  await expect(withBoard(other, () => Promise.reject(new Error('later')))).rejects.toThrow('later')
  expect(boardContext.board).toBe(shown)
})

test('`withBoard` keeps a board that was opened during its task', async () => {
  const opened = board('area')
  await withBoard(board('tres'), async () => {
    await Promise.resolve()
    boardContext.board = opened
  })
  expect(boardContext.board).toBe(opened)
})

test('without a board there are no items; without a board or with an unknown view, the unit is 1', () => {
  expect([findItem('x'), viewUnit()]).toEqual([undefined, 1])
  boardContext.board = board('completo')
  expect(viewUnit()).toBe(1)
})
