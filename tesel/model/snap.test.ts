import { afterEach, expect, test } from 'vitest'
import { boardContext } from './context.ts'
import { snapAngle, snapToConeBisector, snapToGrid, snapToGuides } from './snap.ts'
import type { Board, BoardItem, ConeItem, TextItem } from './types.ts'

const text = (id: string, x: number, y: number): TextItem => ({
  id,
  t: 'text',
  color: 'auto',
  x,
  y,
  rot: 0,
  text: id,
})
const { ppu } = boardContext

function open(board: Partial<Board>, pixelsPerMetre = 10) {
  boardContext.board = { view: 'area', items: [], ...board } as unknown as Board
  boardContext.ppu = () => pixelsPerMetre
}

afterEach(() => {
  boardContext.board = null
  boardContext.ppu = ppu
})

test.each([
  [undefined, 10, 6.5],
  [5, 10, 5],
  [5, 40, 6.5],
])('with a grid of %s m at %d pixels a metre, 6.5 snaps to %f', (grid, pixels, x) => {
  open({ grid }, pixels)
  expect(snapToGrid({ x: 6.5, y: 10 })).toEqual({ x, y: 10 })
})

test.each([
  [47, 45],
  [52, 52],
  [-88, -90],
])('%d degrees become %d', (degrees, snapped) => {
  expect(snapAngle(degrees)).toBe(snapped)
})

test.each<[string, [number, number, string[], boolean, boolean?], object]>([
  ['another item, the nearest', [7.6, 20, [], false], { x: 8, y: 20, ax: true, ay: false }],
  ['none of the items moved with it', [7.6, 20, ['a', 'b'], false], { x: 7.6, ax: false }],
  ['the centre line', [0.5, 20, [], false], { x: 0, ax: true }],
  ['the halfway depth', [20, 13.9, [], true], { y: 13.75, ay: true, qy: false }],
  ['no guides unless asked', [20, 13.9, [], false], { y: 13.9, ay: false }],
  ['a quarter of the view', [13.3, 20.5, [], true], { x: 13, y: 20.625, ax: false, qx: true, qy: true }],
])('a moved item lines up with %s', (_, [x, y, skip, guides, noGrid], expected) => {
  open({ items: [text('a', 7, 3), text('b', 8, 3)] })
  expect(snapToGuides(x, y, skip, guides, noGrid)).toMatchObject(expected)
})

test('only a coordinate that lines up with nothing else snaps to the grid', () => {
  open({ grid: 5, items: [text('a', 6, 3)] })
  expect(snapToGuides(5.9, 20.9, [], false)).toMatchObject({ x: 6, y: 20 })
  expect(snapToGuides(5.9, 20.9, [], false, true)).toMatchObject({ x: 6, y: 20.9 })
})

test('a goalkeeper snaps to the bisector of a shot cone, its shooter does not', () => {
  const cone: ConeItem = { id: 'c', t: 'cone', color: 'auto', a: { post: 0 }, b: { post: 1 }, s: { id: 's' } }
  const shooter = { ...text('s', 0, 11), t: 'tok' } as unknown as BoardItem
  open({ items: [cone, shooter] })
  expect(snapToConeBisector(text('k', 0, 0), { x: 1, y: 4 })).toMatchObject({
    x: 0,
    y: 4,
    S: { x: 0, y: 11 },
    M: { x: 0, y: 0 },
  })
  expect(snapToConeBisector(shooter, { x: 1, y: 4 })).toBeNull()
  expect(snapToConeBisector(text('k', 0, 0), { x: 1.5, y: 4 })).toBeNull()
  cone.bis = false
  expect(snapToConeBisector(text('k', 0, 0), { x: 1, y: 4 })).toBeNull()
})
