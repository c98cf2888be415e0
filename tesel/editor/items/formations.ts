import { type Markup, svg } from '../../../common/markup.ts'
import type { TokenPresetKey } from '../../model/catalog.ts'
import type { LineKind, MaterialKind, Point, TokenKind } from '../../model/types.ts'

/** A ready-made formation, placed in one go. */
export interface QuickGroup {
  n: string
  /** One line for the palette tile. */
  d: string
  /** Positions count from the centre of the goal line, wherever the field was tapped. */
  abs?: 1
  /** The tile's picture, in a box of 40 by 24. */
  ic: Markup
  items: readonly (GroupToken | GroupMaterial)[]
  lines?: readonly GroupLine[]
}

export interface GroupToken extends Point {
  k: TokenKind | TokenPresetKey
  /** Shirt number. */
  n?: number
  /** Carries a ball. */
  b?: 1
  rot?: number
}

export interface GroupMaterial extends Point {
  m: MaterialKind
  rot?: number
}

export interface GroupLine {
  k: LineKind
  /** Where the line starts and ends: a number is an index into `items`. */
  from: number
  to: number | Point
}

const KEEPER = '#F2C230'
const MATE = '#FFFFFF'
const RIVAL = '#D8443A'
const WAITING = '#9AA3AD'

const keeperOnLine: GroupToken = { k: 'gk', x: 0, y: 1.3, n: 1 }

export const QUICK_GROUPS = {
  fila: {
    n: 'Fila de porteros',
    d: '3 porteros en espera, 2-3-4',
    abs: 1,
    ic: svg`${goal()}${dot(20, 7.4, KEEPER)}${dot(11, 18.6, WAITING)}${dot(20, 18.6, WAITING)}${dot(29, 18.6, WAITING)}`,
    items: [
      keeperOnLine,
      { k: 'gkw', x: -3, y: 19, n: 2 },
      { k: 'gkw', x: 0, y: 19, n: 3 },
      { k: 'gkw', x: 3, y: 19, n: 4 },
    ],
  },
  abanico: {
    n: 'Tiradores en abanico',
    d: '3 tiradores con balón en arco',
    abs: 1,
    ic: svg`${goal()}${dot(20, 7.4, KEEPER)}${dot(8, 15, RIVAL)}${ball(12, 12.4)}${dot(20, 19.4, RIVAL)}${ball(20, 14.6)}${dot(32, 15, RIVAL)}${ball(28, 12.4)}`,
    items: [
      keeperOnLine,
      { k: 'rv', x: -10, y: 13, n: 7, b: 1 },
      { k: 'rv', x: 0, y: 16, n: 9, b: 1 },
      { k: 'rv', x: 10, y: 13, n: 11, b: 1 },
    ],
  },
  mano: {
    n: 'Mano a mano',
    d: 'portero sale contra delantero con balón',
    abs: 1,
    ic: svg`${goal()}${pass(20, 10, 20, 15, '#F28A2E')}${dot(20, 7.4, KEEPER)}${dot(20, 19.4, RIVAL)}${ball(23.8, 17.2)}`,
    items: [keeperOnLine, { k: 'rv', x: 0, y: 15, n: 9, b: 1 }],
    lines: [{ k: 'exit', from: 0, to: { x: 0, y: 7 } }],
  },
  penalti: {
    n: 'Penalti',
    d: 'portero en la línea y lanzador en el punto',
    abs: 1,
    ic: svg`${goal(8.4)}${dot(20, 5.6, KEEPER)}${ball(20, 13.4)}${dot(20, 19.6, RIVAL)}`,
    items: [
      { k: 'gk', x: 0, y: 0.7, n: 1 },
      { m: 'ball', x: 0, y: 11 },
      { k: 'rv', x: 0, y: 13.5, n: 9 },
    ],
  },
  centro: {
    n: 'Centro lateral',
    d: 'extremo en banda y 2 rematadores',
    abs: 1,
    ic: svg`${goal()}${pass(33, 12.6, 23.4, 11)}${dot(20, 7.4, KEEPER)}${dot(14.4, 17.6, RIVAL)}${dot(23.4, 19, RIVAL)}${dot(35.6, 14, RIVAL)}${ball(32.2, 16.8)}`,
    items: [
      keeperOnLine,
      { k: 'rv', x: 23, y: 10, n: 7, b: 1 },
      { k: 'rv', x: -3, y: 9, n: 9 },
      { k: 'rv', x: 3, y: 11, n: 10 },
    ],
    lines: [{ k: 'lob', from: 1, to: { x: 1, y: 6 } }],
  },
  barrera: {
    n: 'Barrera',
    d: 'barrera de 4 y lanzador de falta',
    abs: 1,
    ic: svg`${goal()}${dot(16.6, 6.8, KEEPER)}${[13, 19, 25, 31].map(x => dot(x, 13.4, MATE, 3))}${dot(27.4, 20.2, RIVAL)}${ball(22.6, 20.2)}`,
    items: [
      { k: 'gk', x: -0.8, y: 1.3, n: 1 },
      { k: 'pl', x: -1.9, y: 11, n: 4 },
      { k: 'pl', x: -0.1, y: 11, n: 5 },
      { k: 'pl', x: 1.7, y: 11, n: 6 },
      { k: 'pl', x: 3.5, y: 11, n: 8 },
      { m: 'ball', x: 3.5, y: 20 },
      { k: 'rv', x: 5.2, y: 22, n: 10 },
    ],
  },
  salida: {
    n: 'Salida de balón',
    d: 'portero, 2 centrales y 2 laterales',
    abs: 1,
    ic: svg`${goal(6.2, 0.8)}${pass(17.6, 8.4, 14, 12)}${dot(20, 6.2, KEEPER)}${dot(12, 13.6, MATE)}${dot(28, 13.6, MATE)}${dot(5, 19.4, MATE)}${dot(35, 19.4, MATE)}`,
    items: [
      { k: 'gk', x: 0, y: 3, n: 1, b: 1 },
      { k: 'pl', x: -10, y: 9, n: 4 },
      { k: 'pl', x: 10, y: 9, n: 5 },
      { k: 'pl', x: -22, y: 16, n: 3 },
      { k: 'pl', x: 22, y: 16, n: 2 },
    ],
    lines: [{ k: 'pass', from: 0, to: 1 }],
  },
  rondo: {
    n: 'Rondo 4 + 1',
    d: 'juego de pies: portero en el centro',
    ic: svg`${dot(10, 5.4, RIVAL)}${dot(30, 5.4, RIVAL)}${dot(10, 18.6, RIVAL)}${dot(30, 18.6, RIVAL)}${dot(20, 12, KEEPER)}`,
    items: [
      { k: 'gk', x: 0, y: 0, n: 1 },
      { k: 'rv', x: -5, y: -5, n: 7, b: 1 },
      { k: 'rv', x: 5, y: -5, n: 8 },
      { k: 'rv', x: -5, y: 5, n: 10 },
      { k: 'rv', x: 5, y: 5, n: 11 },
    ],
  },
  linea: {
    n: 'Línea de 4',
    d: 'defensas en línea',
    ic: svg`${[6.5, 15.5, 24.5, 33.5].map(x => dot(x, 12, MATE))}`,
    items: [
      { k: 'pl', x: -7.5, y: 0, n: 3 },
      { k: 'pl', x: -2.5, y: 0, n: 4 },
      { k: 'pl', x: 2.5, y: 0, n: 5 },
      { k: 'pl', x: 7.5, y: 0, n: 2 },
    ],
  },
  duelo: {
    n: 'Duelo de porteros',
    d: '2 porteros en porterías enfrentadas',
    abs: 1,
    ic: svg`${goal(5.4)}<path d="M14.6 19v3h10.8v-3" fill="none" stroke="#fff" stroke-width="1.2"/>${dot(20, 6.6, KEEPER)}${dot(20, 17.4, RIVAL)}${ball(25.6, 12)}`,
    items: [
      keeperOnLine,
      { m: 'goal', x: 0, y: 22, rot: 180 },
      { k: 'gkr', x: 0, y: 20.7, n: 1, rot: -90 },
      { m: 'ball', x: 3, y: 11 },
    ],
  },
} as const satisfies Record<string, QuickGroup>

function dot(x: number, y: number, colour: string, r = 3.4): Markup {
  return svg`<circle cx="${x}" cy="${y}" r="${r}" fill="${colour}" stroke="rgba(0,0,0,.35)" stroke-width=".5"/>`
}

/** A goal seen from above, 3 units deep; `half` is half its width. */
function goal(half = 7, top = 1.4): Markup {
  return svg`<path d="M${20 - half} ${top + 3}v-3h${2 * half}v3" fill="none" stroke="#fff" stroke-width="1.2"/>`
}

function ball(x: number, y: number): Markup {
  return svg`<circle cx="${x}" cy="${y}" r="1.3" fill="#fff" stroke="#14261B" stroke-width=".5"/>`
}

function pass(x1: number, y1: number, x2: number, y2: number, colour = '#4FC3F0'): Markup {
  return svg`<path d="M${x1} ${y1}L${x2} ${y2}" stroke="${colour}" stroke-width="1" stroke-dasharray="1.8 1.2"/>`
}
