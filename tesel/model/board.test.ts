import { afterEach, expect, test } from 'vitest'
import { migrateBoardView, migrateStandingBases, newBoard } from './board.ts'
import { boardContext } from './context.ts'
import { session } from './session.ts'
import * as items from './test-items.ts'
import type { Board, BoardItem, MaterialItem } from './types.ts'

const { profile } = session
afterEach(() => {
  session.profile = profile
  boardContext.board = null
})

test.each([
  [{}, 'area', undefined],
  [{ defView: 'tres', defGrid: 2 }, 'tres', 2],
  [{ defView: 'constructor', defGrid: 0 }, 'area', undefined],
])('a new board has the view and the grid that the profile %j prefers', (choices, view, grid) => {
  session.profile = { ...profile, ...choices }
  expect(newBoard()).toMatchObject({ title: 'Nueva pizarra', view, items: [], legend: true })
  expect(newBoard('Centros').title).toBe('Centros')
  expect(newBoard().grid).toBe(grid)
})

const material = (kind: MaterialItem['kind'], more: Partial<MaterialItem> = {}) =>
  items.material(kind, { kind, y: 0, ...more })

test('the position of a standing material moves once, from the middle of its picture to its foot', () => {
  const items = [material('pole', { rot: 90 }), material('cone'), material('goal')]
  expect(migrateStandingBases(items)).toBe(true)
  const [pole, cone, goal] = items
  expect(pole).toMatchObject({ x: expect.closeTo(-0.7406), y: expect.closeTo(0), bz: 1 })
  expect(cone!.y).toBeCloseTo(0.3381)
  expect(goal).toEqual(material('goal'))
  expect(migrateStandingBases(items)).toBe(false)
})

test.each([
  ['completo', 'tres'],
  ['otra', 'area'],
  ['toString', 'area'],
])('a board stored with the view "%s" opens with "%s", even if no board is on screen yet', (old, view) => {
  const items: BoardItem[] = [
    { id: 'c', t: 'cone', color: 'auto', a: { post: 0 }, b: { post: 1 }, s: { id: 't' } },
    { id: 't', t: 'text', color: 'auto', x: 0, y: 100, rot: 0, text: '' },
  ]
  const board = { view: old, items } as unknown as Board
  expect(migrateBoardView(board)).toBe(true)
  expect(board.view).toBe(view)
  expect((items[1] as { y: number }).y).toBeLessThan(80)
  expect(boardContext.board).toBeNull()
  expect(migrateBoardView(board)).toBe(false)
})
