import { afterEach, expect, test } from 'vitest'
import { boardContext, findItem, viewUnit, withBoard } from './context.ts'
import type { Board } from './types.ts'

const board = (view: string) => ({ id: view, view, items: [] as unknown[] }) as Board

afterEach(() => {
  boardContext.board = null
})

test('puts the board on screen back after a task, a failed one included', async () => {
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

test('leaves a board that was installed meanwhile', async () => {
  const opened = board('area')
  await withBoard(board('tres'), async () => {
    await Promise.resolve()
    boardContext.board = opened
  })
  expect(boardContext.board).toBe(opened)
})

test('answers without a board and for a view it does not know', () => {
  expect([findItem('x'), viewUnit()]).toEqual([undefined, 1])
  boardContext.board = board('completo')
  expect(viewUnit()).toBe(1)
})
