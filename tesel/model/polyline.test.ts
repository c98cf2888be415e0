import { expect, test } from 'vitest'
import * as polyline from './polyline.ts'
import type { Point } from './types.ts'

const points = (...numbers: number[]) => polyline.decodePoints(numbers)
const ell = points(0, 0, 4, 0, 4, 3)

test.each([
  [0, 0, 0],
  [4, 4, 0],
  [5.5, 4, 1.5],
  [14, 4, 3],
])('the point at a distance of %f along the path is (%f, %f)', (length, x, y) => {
  expect(polyline.pointAtLength(ell, length)).toEqual({ x, y })
})

test('both parts of a cut path contain the point of the cut, and a trimmed path ends there', () => {
  expect(polyline.splitPolylineAt(ell, 5)).toEqual([points(0, 0, 4, 0, 4, 1), points(4, 1, 4, 3)])
  expect(polyline.splitPolylineAt(ell, 9)).toEqual([ell, points(4, 3)])
  expect(polyline.trimPolylineEnd(ell, 4)).toEqual(points(0, 0, 3, 0))
  expect(polyline.trimPolylineEnd(ell, 7)).toEqual(points(0, 0))
})

test.each([
  [9, 9, 1],
  [-1, -1, 0],
  [2, -1, 2 / 7],
  [5, 1, 5 / 7],
])('the path comes nearest to (%f, %f) at %f of its length', (x, y, fraction) => {
  expect(polyline.nearestFraction(ell, { x, y })).toBeCloseTo(fraction)
})

test('on a path without length, any distance leads to its point, and the nearest fraction is 0', () => {
  expect(polyline.pointAtLength(points(1, 2), 5)).toEqual({ x: 1, y: 2 })
  expect(polyline.nearestFraction(points(1, 2, 1, 2), { x: 5, y: 5 })).toBe(0)
})

test('simplifying keeps what shapes the path', () => {
  const wobbly = points(0, 0, 1, 0.05, 2, -0.05, 3, 0, 3.02, 2, 3, 4)
  expect(polyline.simplifyPolyline(wobbly, 0.1)).toEqual(points(0, 0, 3, 0, 3, 4))
})

test.each<[string, Point[], Point[][]]>([
  ['through the middle of a line', points(-5, 0, 5, 0), [points(-5, 0, -1, 0), points(1, 0, 5, 0)]],
  ['over the start', points(0, 0, 5, 0), [points(1, 0, 5, 0)]],
  ['over everything', points(-0.5, 0, 0.5, 0), []],
  ['over a dot', points(0, 0), []],
  ['beside a dot', points(3, 0), [points(3, 0)]],
  [
    'twice over one path',
    points(-5, 0, 5, 0, 5, 9, 0, 9, 0, 0),
    [points(-5, 0, -1, 0), points(1, 0, 5, 0, 5, 9, 0, 9, 0, 1)],
  ],
  ['beside a line', points(-5, 1, 5, 1), [points(-5, 1, 5, 1)]],
])('the eraser goes %s', (_, path, left) => {
  expect(polyline.splitByEraser(path, { x: 0, y: 0 }, 1)).toEqual(left)
})

test('circles and rectangles become closed outlines', () => {
  const circle = polyline.circlePoints({ x: 1, y: 1 }, { x: 1, y: 4 }, 64)
  expect(circle).toHaveLength(65)
  expect(circle[64]).toEqual(circle[0])
  expect(circle[16]!.x).toBeCloseTo(-2)
  expect(polyline.rectCorners({ x: 0, y: 0 }, { x: 2, y: 1 })).toEqual(points(0, 0, 2, 0, 2, 1, 0, 1, 0, 0))
})

test('points are stored in metres, to the centimetre; a last x without its y is ignored', () => {
  expect(polyline.encodePoints([{ x: 1.005, y: -2.3456 }])).toEqual([1, -2.35])
  expect(polyline.decodePoints([1, 2, 3])).toEqual([{ x: 1, y: 2 }])
})
