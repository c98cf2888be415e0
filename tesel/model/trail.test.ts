import { expect, test } from 'vitest'
import { pointDistance } from './points.ts'
import { addTrailPoint, isCurvedTrail, reduceToBendPoints } from './trail.ts'
import type { Point } from './types.ts'

const ppu = 20
/** A drag from (0, 0) to (`length`, 0) that is off the straight line by `stray(t)`, with `t` from 0 to 1. */
const drag = (length: number, stray: (t: number) => number): Point[] =>
  Array.from({ length: 41 }, (_, i) => ({ x: (length * i) / 40, y: stray(i / 40) }))
const arc = (height: number) => (t: number) => height * Math.sin(Math.PI * t)

test('a point is added to the trail only if it is two pixels from the last one', () => {
  const trail: Point[] = []
  for (const x of [0, 0.05, 0.1, 0.15, 0.2]) addTrailPoint(trail, { x, y: 0 }, ppu)
  expect(trail.map(({ x }) => x)).toEqual([0, 0.1, 0.2])
})

test.each([
  ['a bulge of 29 pixels', drag(3, arc(1.45)), false, false],
  ['a bulge of 40 pixels, a fifth of the way', drag(10, arc(2)), false, true],
  ['a clear curve', drag(10, arc(3.5)), true, true],
  [
    'a loop back to the start',
    [
      { x: 0, y: 0 },
      { x: 3, y: 3 },
      { x: 0, y: 0 },
    ],
    true,
    true,
  ],
  ['a dot', [{ x: 0, y: 0 }], false, false],
])('tells whether a drag is a curve: %s', (_, trail, isCurve, staysCurve) => {
  expect([isCurvedTrail(trail, ppu), isCurvedTrail(trail, ppu, true)]).toEqual([isCurve, staysCurve])
})

test('a curved drag becomes at most three bend points that lie apart, a straight one none', () => {
  expect(
    reduceToBendPoints(
      drag(10, () => 0),
      ppu,
    ),
  ).toEqual([])
  const curve = drag(10, arc(3))
  const bends = reduceToBendPoints(curve, ppu)
  expect(bends.length).toBeGreaterThan(0)
  const wild = drag(20, t => 4 * Math.sin(5 * Math.PI * t) * (1 - 0.5 * t))
  const few = reduceToBendPoints(wild, ppu)
  expect(few.length).toBeGreaterThan(1)
  expect(few.length).toBeLessThanOrEqual(3)
  const all = [wild[0]!, ...few, wild.at(-1)!]
  for (let i = 1; i < all.length; i++)
    expect(pointDistance(all[i - 1]!, all[i]!)).toBeGreaterThanOrEqual(14 / ppu - 0.01)
})
