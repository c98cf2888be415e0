import { expect, test } from 'vitest'
import { fitItemsToView, itemPoints, itemsCentre } from './fit.ts'
import * as items from './test-items.ts'
import type { BoardItem } from './types.ts'

const cone = items.cone('c', {
  a: {},
  b: {},
  s: {},
  pts: [
    { x: 0, y: 0 },
    { x: 1, y: 0 },
    { x: 0, y: 5 },
  ],
})
const bound: BoardItem = { id: 'm', t: 'meas', kind: 'area', z: 'z' }
const zone = () => items.zone('z', { y: 70, w: 10, h: 10, rot: 45 })
const token = (x: number, y: number) => items.token('t', { x, y, s: 2 })
const line = (): BoardItem => ({
  id: 'l',
  t: 'line',
  kind: 'pass',
  color: 'auto',
  x1: -30,
  y1: 5,
  x2: 30,
  y2: 5,
  cx: 0,
  cy: 9,
  pts: [{ x: 3, y: 3 }],
})

test('the area of a line includes its bends; shot cones and measures of zones have no centre', () => {
  expect(itemPoints(line())).toHaveLength(4)
  expect(itemsCentre([zone(), line(), bound])).toEqual({ x: 0, y: 39 })
  expect([itemsCentre([cone]), itemsCentre([bound]), itemsCentre([])]).toEqual([null, null, null])
})

test('items that fit into the view stay where they are', () => {
  const items = [token(0, 5), bound, structuredClone(cone)]
  expect(fitItemsToView(items, 'area')).toBe(false)
  expect(fitItemsToView([token(0, 500)], 'toString')).toBe(false)
  expect(items).toEqual([token(0, 5), bound, cone])
})

test('items that lie too far out or need too much room are moved and shrunk together', () => {
  const far = token(0, 70)
  expect(fitItemsToView([far], 'area')).toBe(true)
  expect(far).toEqual(token(0, 27.5 - 2.4))

  const items = [line(), zone(), token(30, 40), bound]
  expect(fitItemsToView(items, 'area')).toBe(true)
  const area = items.filter(item => item !== bound).flatMap(itemPoints)
  for (const { x, y } of area) {
    expect(Math.abs(x)).toBeLessThanOrEqual(26 - 2.4 + 1e-9)
    expect(y).toBeLessThanOrEqual(27.5 - 2.4 + 1e-9)
  }
  const [, shrunk, person, measure] = items as [BoardItem, { w: number; h: number }, object, object]
  expect(shrunk.w).toBeCloseTo(shrunk.h)
  expect(shrunk.w).toBeLessThan(10)
  expect(person).toMatchObject({ s: 2 })
  expect(measure).toEqual({ id: 'm', t: 'meas', kind: 'area', z: 'z' })
})

test('a person who stood on the field never lands behind the goal line', () => {
  const keeper = token(0, 1)
  fitItemsToView([keeper, token(0, 60)], 'area')
  expect(keeper.y).toBeCloseTo(0)
})
