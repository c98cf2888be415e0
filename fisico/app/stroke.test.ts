import { expect, test } from 'vitest'
import type { Point } from '../engine/points.ts'
import { arrowFromStroke } from './stroke.ts'

test.each<[string, Point[], object | null]>([
  [
    'a bent stroke gives an arrow that bends through the middle of the stroke',
    [
      [80, 60],
      [91, 71],
      [100, 60],
    ],
    { x1: 80, y1: 60, x2: 100, y2: 60, xc: 92, yc: 82 },
  ],
  [
    'a long stroke that shakes a little gives a straight arrow',
    [
      [0, 0],
      [50, 10],
      [100, 0],
    ],
    { x1: 0, y1: 0, x2: 100, y2: 0 },
  ],
  [
    'a short stroke gives no arrow',
    [
      [0, 0],
      [17, 0],
    ],
    null,
  ],
  [
    'a stroke that ends near its start gives no arrow',
    [
      [0, 0],
      [30, 0],
      [5, 0],
    ],
    null,
  ],
])('%s', (_, stroke, arrow) => {
  expect(arrowFromStroke(stroke)).toEqual(arrow)
})
