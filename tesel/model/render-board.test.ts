import { beforeEach, expect, test } from 'vitest'
import { boardContext } from './context.ts'
import { countByLayer, visibleItems } from './layers.ts'
import { renderBoard } from './render-board.ts'
import type { Board, BoardItem } from './types.ts'
import { uiStore } from './ui-store.ts'

const person = (kind: string) => ({ id: Math.random().toString(), t: 'tok', kind, x: 0, y: 0 }) as BoardItem
const board = (id: string, ...items: BoardItem[]) =>
  ({ id, view: 'area', items, hidden: ['rv', 'st'] }) as unknown as Board

beforeEach(() => {
  uiStore.setState({ toastMsg: '' })
})

test('hides the items of hidden layers, but still counts them', () => {
  boardContext.board = board('a', person('gk'), person('rv'), person('co'), person('aux'))
  expect(visibleItems()).toHaveLength(1)
  expect(countByLayer()).toEqual({ gk: 1, rv: 1, st: 2 })
})

test('shows a hidden layer again when something is added to it', () => {
  const open = board('a', person('rv'))
  boardContext.board = open
  renderBoard()
  expect(open.hidden).toEqual(['rv', 'st'])
  open.items.push(person('rv'))
  renderBoard()
  expect(open.hidden).toEqual(['st'])
  expect(uiStore.getState().toastMsg).toBe('«Rivales» vuelve a verse')
})

test('keeps the hidden layers of a board that is opened', () => {
  boardContext.board = board('a')
  renderBoard()
  const opened = board('b', person('rv'))
  boardContext.board = opened
  renderBoard()
  expect(opened.hidden).toEqual(['rv', 'st'])
})
