import { makeId } from '../../model/records.ts'
import type {
  BoardItem,
  LineItem,
  MaterialItem,
  MaterialKind,
  TokenItem,
  TokenKind,
  ZoneShape,
} from '../../model/types.ts'

/** Short ways to write down the boards that come with the app. Positions are in metres. */

export const YELLOW = '#F2C230'
export const ORANGE = '#FF8A3D'
export const GREEN = '#3FCB8E'
export const RED = '#D8443A'
export const WHITE = '#FFFFFF'
export const BLACK = '#1E2A22'
export const GREY = '#7A8BA0'

export function zone(
  shape: ZoneShape,
  x: number,
  y: number,
  w: number,
  h: number,
  rot: number,
  color: string,
): BoardItem {
  return { id: makeId(), t: 'zone', shape, x, y, w, h, rot, color }
}

export function material(kind: MaterialKind, x: number, y: number, color: string): MaterialItem {
  return { id: makeId(), t: 'mat', kind, x, y, rot: 0, s: 1, color }
}

export function line(
  kind: LineItem['kind'],
  [x1, y1]: readonly [number, number],
  [x2, y2]: readonly [number, number],
  color = 'auto',
): LineItem {
  return { id: makeId(), t: 'line', kind, x1, y1, x2, y2, color }
}

export function token(
  kind: TokenKind,
  x: number,
  y: number,
  rot: number,
  color: string,
  num: number | string,
  label: string,
): TokenItem {
  return { id: makeId(), t: 'tok', kind, x, y, rot, s: 1, color, num, label }
}

export function text(x: number, y: number, words: string): BoardItem {
  return { id: makeId(), t: 'text', x, y, rot: 0, s: 1, color: 'auto', text: words }
}
