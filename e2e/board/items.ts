import type {
  Board,
  BoardItem,
  LineItem,
  LineKind,
  MaterialKind,
  TokenItem,
  TokenKind,
  ZoneItem,
} from '../../tesel/model/types.ts'

/** Items for the boards of tests. A test gives only the fields that it cares about. */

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

const TOKENS: TokenKind[] = ['gk', 'pl', 'rv', 'aux']
const LINES: LineKind[] = ['gk', 'pass', 'lob', 'shot', 'dribble', 'run', 'exit', 'bounce']
const MATERIALS: MaterialKind[] = ['cone', 'pole', 'hurdle', 'goal', 'ladder']

/** A board with this many tokens, lines and materials, all over the field. Every other line is tied to a token. */
export function crowd(tokens: number, lines: number, materials: number): Board {
  const place = (i: number) => ({ x: ((i * 37) % 480) / 10 - 24, y: ((i * 53) % 250) / 10 })
  const items: BoardItem[] = []
  for (let i = 0; i < tokens; i++)
    items.push({
      id: `t${i}`,
      t: 'tok',
      kind: TOKENS[i % 4]!,
      color: '#F2C230',
      rot: 90,
      num: i,
      label: 'POR',
      ball: i % 3 === 0,
      ...place(i),
    })
  for (let i = 0; i < lines; i++) {
    const [a, b] = [place(i * 7), place(i * 11 + 3)]
    items.push({
      id: `l${i}`,
      t: 'line',
      kind: LINES[i % 8]!,
      color: '#4FC3F0',
      x1: a.x,
      y1: a.y,
      x2: b.x,
      y2: b.y,
      n: (i % 99) + 1,
      ...(i % 2 && { a1: { id: `t${i % tokens}`, k: 'a' as const } }),
    })
  }
  for (let i = 0; i < materials; i++)
    items.push({
      id: `m${i}`,
      t: 'mat',
      kind: MATERIALS[i % 5]!,
      color: '#FF8A3D',
      rot: 0,
      bz: 1,
      ...place(i * 5),
    })
  return { id: 'b', title: '', view: 'area', items, legend: true, created: 0, updated: 0 }
}
