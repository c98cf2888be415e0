import { afterEach, expect, test } from 'vitest'
import { THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import {
  buildDimensionShapes,
  buildMeasureShapes,
  formatArea,
  formatMetres,
  measureHitSvg,
  measureText,
  migrateZoneMeasures,
} from './measures.ts'
import * as items from './test-items.ts'
import type { Board, BoardItem, MeasureItem } from './types.ts'

const zone = (more: object = {}) => items.zone('z', { x: 10, w: 8, h: 6, ...more })
const measure = (kind: MeasureItem['kind'], more: Partial<MeasureItem> = { z: 'z' }): MeasureItem => ({
  id: kind,
  t: 'meas',
  kind,
  ...more,
})
const labels = (item: MeasureItem) =>
  buildMeasureShapes(item, THEMES.dark, 1).flatMap(shape =>
    'txt' in shape ? [[shape.txt, Number(shape.x.toFixed(2)), Number(shape.y.toFixed(2))]] : [],
  )

function open(...items: BoardItem[]) {
  boardContext.board = { view: 'area', items } as unknown as Board
  return boardContext.board
}

afterEach(() => {
  boardContext.board = null
})

test.each([
  [formatMetres, 12.46, '12,5 m'],
  [formatMetres, 5, '5,0 m'],
  [formatMetres, 0.04, '0,0 m'],
  [formatArea, 99.96, '100,0 m²'],
  [formatArea, 100, '100 m²'],
  [formatArea, 7140, '7140 m²'],
  [formatArea, 12345.6, '12.346 m²'],
])('%o writes %f as "%s"', (format, value, text) => {
  expect(format(value)).toBe(text)
})

test.each([
  [[0, 0, 5, 0], 2.5, -0.42],
  [[5, 0, 0, 0], 2.5, -0.42],
  [[0, 0, 0, 5], -0.42, 2.5],
  [[0, 5, 0, 0], -0.42, 2.5],
])('the text of a dimension line %j stands above it or to its left', ([x1, y1, x2, y2], x, y) => {
  const shapes = buildDimensionShapes(
    { x: x1!, y: y1! },
    { x: x2!, y: y2! },
    '5,0 m',
    1,
    THEMES.dark,
    '#FFFFFF',
  )
  expect(shapes.at(-1)).toMatchObject({ x: expect.closeTo(x), y: expect.closeTo(y) })
})

test('the texts of areas and diameters keep clear of each other and of the zone’s name', () => {
  const area = measure('area')
  open(zone(), area)
  expect(labels(area)).toEqual([['48,0 m²', 10, 10]])
  open(zone({ name: 'Zona 1' }), area)
  expect(labels(area)[0]![2]).toBeGreaterThan(11)
  open(zone({ shape: 'ellipse' }), area, measure('diam'))
  expect(labels(area)).toEqual([['37,7 m²', 11.6, 11.32]])
  expect(labels(measure('diam')).map(([text]) => text)).toEqual(['8,0 m', '6,0 m'])
  open(zone({ shape: 'circle', h: 8, rot: 90 }))
  expect(labels(measure('diam'))).toEqual([['Ø 8,0 m', 9.58, 8]])
})

test('a measure without a zone shows its own figure; one of a deleted zone shows nothing', () => {
  open()
  const box = { shape: 'rect', x: 1, y: 2, w: 4, h: 3 } as const
  expect(buildMeasureShapes(measure('area', box), THEMES.dark, 1)[0]).toMatchObject({
    d: 'M-1 0.5H3V3.5H-1Z',
    dash: '0.3 0.22',
  })
  expect([measureText(measure('area', box)), measureText(measure('diam', box))]).toEqual([
    '12,0 m²',
    'Ø 4,0 m',
  ])
  expect([labels(measure('area')), measureText(measure('area'))]).toEqual([[], ''])
})

test('the shape by which a finger hits a measure is invisible', () => {
  open(zone())
  const hit = String(measureHitSvg(measure('area'), 1))
  expect(hit).toBe('<rect x="8.95" y="9.55" width="2.1" height="0.9" fill="rgba(0,0,0,0)"/>')
})

test('measures that older boards keep on zones become items; those of deleted zones are removed', () => {
  const board = open(
    zone({ id: 'round', shape: 'circle', ma: true, md: true }),
    zone({ id: 'square', md: true }),
    measure('area', { z: 'lost' }),
  )
  expect(migrateZoneMeasures()).toBe(true)
  expect(board.items).toEqual([
    zone({ id: 'round', shape: 'circle' }),
    zone({ id: 'square' }),
    expect.objectContaining({ kind: 'area', z: 'round' }),
    expect.objectContaining({ kind: 'diam', z: 'round' }),
  ])
  expect(migrateZoneMeasures()).toBe(false)
})
