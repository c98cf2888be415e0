import type { Board, ConeItem, LineItem, MaterialItem, TokenItem, ZoneItem } from './types.ts'

/** Boards and items for tests. A test gives only the fields that it cares about. */

export function board(id: string, more: object = {}): Board {
  return { id, title: id, view: 'area', items: [], legend: true, created: 1, updated: 1, ...more }
}

export function token(id: string, more: Partial<TokenItem> = {}): TokenItem {
  return { id, t: 'tok', kind: 'pl', color: '#FFFFFF', x: 0, y: 10, rot: -90, ...more }
}

export function line(id: string, more: Partial<LineItem> = {}): LineItem {
  return { id, t: 'line', kind: 'pass', color: '#4FC3F0', x1: 0, y1: 10, x2: 10, y2: 10, ...more }
}

export function zone(id: string, more: Partial<ZoneItem> = {}): ZoneItem {
  return { id, t: 'zone', shape: 'rect', color: '#F2C230', x: 0, y: 10, w: 4, h: 2, rot: 0, ...more }
}

export function material(id: string, more: Partial<MaterialItem> = {}): MaterialItem {
  return { id, t: 'mat', kind: 'ball', color: '#FFFFFF', x: 0, y: 10, rot: 0, ...more }
}

/** From the shooter "s" to the posts of the view's goal. */
export function cone(id: string, more: Partial<ConeItem> = {}): ConeItem {
  return { id, t: 'cone', color: '#FF5A4E', a: { post: 0 }, b: { post: 1 }, s: { id: 's' }, ...more }
}
