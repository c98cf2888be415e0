import type { LineItem, TokenItem, ZoneItem } from '../../tesel/model/types.ts'

/** Items for boards of tests, with only what a test cares about. */

export function token(id: string, x: number, y: number, more: Partial<TokenItem> = {}): TokenItem {
  return { id, t: 'tok', kind: 'pl', x, y, rot: -90, color: '#FFFFFF', ...more }
}

export function line(
  id: string,
  from: readonly [number, number],
  to: readonly [number, number],
  more: Partial<LineItem> = {},
): LineItem {
  return {
    id,
    t: 'line',
    kind: 'pass',
    color: '#4FC3F0',
    x1: from[0],
    y1: from[1],
    x2: to[0],
    y2: to[1],
    ...more,
  }
}

export function zone(id: string, x: number, y: number, more: Partial<ZoneItem> = {}): ZoneItem {
  return { id, t: 'zone', shape: 'rect', color: '#F2C230', x, y, w: 6, h: 4, rot: 0, ...more }
}
