import { afterEach, expect, test } from 'vitest'
import { THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import { buildLegendEntries, legendLineIconSvg, normalizeLegendPosition } from './legend.ts'
import * as items from './test-items.ts'
import type { Board, BoardItem, LineItem } from './types.ts'

const line = (kind: LineItem['kind'], more: Partial<LineItem> = {}) => items.line(kind, { kind, ...more })
const keeper = items.token('k', { kind: 'gk', y: 3, act: 'low' })
const shooter = items.token('s', { kind: 'rv', y: 11 })
const cone = items.cone('c', {
  pts: [
    { x: -3.66, y: 0 },
    { x: 3.66, y: 0 },
    { x: 0, y: 11 },
  ],
})

function names(shown: BoardItem[], more: Partial<Board> = {}) {
  boardContext.board = { view: 'area', items: shown, ...more } as unknown as Board
  return buildLegendEntries().map(({ n }) => n)
}

afterEach(() => {
  boardContext.board = null
})

test.each<[string, BoardItem[], string[]]>([
  ['no entry for plain and dimension lines', [line('plain'), line('dim')], []],
  [
    'each kind of line once, in the order of the catalogue',
    [line('shot'), line('pass'), line('pass'), line('gk')],
    ['Desplazamiento del portero', 'Pase raso con el pie', 'Disparo'],
  ],
  [
    'an entry for each action that ends a goalkeeper’s movement',
    [line('gk', { fin: 'punch' }), line('gk', { fin: 'catch' })],
    ['Desplazamiento y despeje de puños', 'Desplazamiento y blocaje'],
  ],
  [
    'a shot cone, the zone that the goalkeeper covers, and the goalkeeper’s action',
    [cone, shooter, keeper],
    ['Cono de tiro', 'Zona que cubre el portero', 'Recogida baja (en el sitio)'],
  ],
  [
    'no covered zone if the cone hides it',
    [{ ...cone, cov: false } as BoardItem, shooter, keeper],
    ['Cono de tiro', 'Recogida baja (en el sitio)'],
  ],
])('the legend has %s', (_, items, expected) => {
  expect(names(items)).toEqual(expected)
})

test('the legend leaves out what lies on hidden layers', () => {
  expect(names([line('pass'), keeper], { hidden: ['ln'] })).toEqual(['Recogida baja (en el sitio)'])
})

test('a line in the legend has the colour that it has on the board', () => {
  names([line('pass', { color: '#B07CFF' })])
  expect(buildLegendEntries()[0]!.parts(THEMES.dark)[0]).toMatchObject({ stroke: '#B07CFF' })
  expect(String(legendLineIconSvg('shot', THEMES.dark))).toContain('#FF5A4E')
})

test.each([
  ['below', 'below'],
  ['field', 'bl'],
  [undefined, 'bl'],
  ['toString', 'bl'],
])('the legend position %s means %s', (value, position) => {
  expect(normalizeLegendPosition(value)).toBe(position)
})
