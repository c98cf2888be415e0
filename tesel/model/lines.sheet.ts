import { svg } from '../../common/markup.ts'
import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { LINE_KINDS, LINE_PAIRS, lineKindInfo, THEMES } from './catalog.ts'
import { withBoard } from './context.ts'
import { END_ACTION_NAMES } from './lines.ts'
import { renderItemSvg } from './render.ts'
import type {
  Board,
  BoardItem,
  EndAction,
  LineItem,
  LineKind,
  MeasureItem,
  Theme,
  ZoneItem,
} from './types.ts'

/** Every kind of line in every state, on grass and on paper. */

/** Metres across a drawing. */
const CLOSE = 11.6
const WIDE = 24
const FIELD = 40

const kinds = Object.keys(LINE_KINDS) as LineKind[]
const endActions = Object.keys(END_ACTION_NAMES) as EndAction[]

const drawings = [
  ...kinds.map(kind => drawing(lineKindInfo(kind).n, [line(kind, { n: 1 })])),
  ...Object.values(LINE_PAIRS).map(({ n, a, b }) =>
    drawing(n, [line(a), { ...line(b, { id: 'back' }), x1: 10.7, y1: 1.2, x2: 0.8, y2: 2.6 }]),
  ),
  ...endActions.map((fin, i) => drawing(`y ${END_ACTION_NAMES[fin]}`, [line('gk', { fin, n: i + 1 })])),
  drawing('curva a mano', [line('pass', { cx: 5, cy: 4.4, n: 12 })]),
  drawing('con puntos de giro', [
    line('run', {
      pts: [
        { x: 3, y: 0.7 },
        { x: 6, y: 3 },
        { x: 8, y: 2.2 },
      ],
    }),
  ]),
  drawing('conducción en curva', [line('dribble', { cx: 5, cy: -1 })]),
  drawing('bote a mano', [line('bounce', { cx: 4, cy: 3 })]),
  drawing('número apartado', [line('shot', { n: 3, ndx: 1.4, ndy: -1 })]),
  drawing('número grande', [line('pass', { n: 99, ns: 2.2 })]),
  drawing('muy corta', [
    { ...line('pass'), x1: 5, y1: 2, x2: 5.7, y2: 1.8 },
    { ...line('gk', { fin: 'dive', id: 'b' }), x1: 7, y1: 2, x2: 8.2, y2: 1.8 },
  ]),
  drawing('cota', [line('dim')]),
  drawing('cono de tiro', cone(), THEMES.dark, FIELD),
  drawing('cono en papel', cone(), THEMES.light, FIELD),
  drawing('zonas y medidas', measures(), THEMES.dark, WIDE),
  ...kinds.map(kind => drawing(`${lineKindInfo(kind).n}, en papel`, [line(kind, { n: 1 })], THEMES.light)),
  drawing('zonas y medidas, en papel', measures(), THEMES.light, WIDE),
]

const sheet: ContactSheet = {
  title: 'Líneas, flechas y medidas',
  drawings,
  cell: [232, 74],
  columns: 6,
  background: '#0b1a11',
  ink: '#f1f5f1',
}
export default sheet

function line(kind: LineItem['kind'], more: Partial<LineItem> = {}): LineItem {
  const curved = LINE_KINDS[kind as LineKind]?.cur || kind === 'bounce'
  const [y1, y2] = curved ? [3, 2.9] : kind === 'deflect' ? [3.3, 3.2] : [2.6, 1.2]
  return { id: 'line', t: 'line', kind, color: lineKindInfo(kind).c, x1: 0.8, y1, x2: 10.7, y2, ...more }
}

function measures(): BoardItem[] {
  const zone = (id: string, shape: ZoneItem['shape'], x: number, w: number): ZoneItem => ({
    id,
    t: 'zone',
    color: '#F2C230',
    shape,
    x,
    y: 3.8,
    w,
    h: 6,
    rot: 0,
  })
  const measure = (id: string, kind: MeasureItem['kind'], z: string): MeasureItem => ({
    id,
    t: 'meas',
    kind,
    z,
  })
  return [
    zone('r', 'rect', 4, 6),
    zone('c', 'circle', 11, 6),
    zone('e', 'ellipse', 19, 9),
    measure('1', 'area', 'r'),
    measure('2', 'diam', 'c'),
    measure('3', 'diam', 'e'),
    measure('4', 'area', 'e'),
  ]
}

function cone(): BoardItem[] {
  const person = (id: string, kind: 'gk' | 'rv', y: number, num: number): BoardItem => ({
    id,
    t: 'tok',
    kind,
    color: kind === 'gk' ? '#F2C230' : '#D8443A',
    x: 20,
    y,
    rot: kind === 'gk' ? 90 : -90,
    num,
  })
  const pts = [
    { x: 16.34, y: 0.8 },
    { x: 23.66, y: 0.8 },
    { x: 20, y: 11.8 },
  ]
  const shot: BoardItem = { id: 'c', t: 'cone', color: '#FF5A4E', a: {}, b: {}, s: {}, pts }
  return [shot, person('k', 'gk', 3.8, 1), person('s', 'rv', 11.8, 9)]
}

function drawing(name: string, items: BoardItem[], theme: Theme = THEMES.dark, width = CLOSE) {
  const height = 0.32 * width
  const board = { id: 'sheet', view: 'area', items } as unknown as Board
  const marks = withBoard(board, () => items.map(item => renderItemSvg(item, theme, 1)))
  return {
    name,
    drawing: svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="${width}" height="${height}" rx="${width / 30}" fill="${theme.grassA}"/>${marks}</svg>`,
  }
}
