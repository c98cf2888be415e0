import { afterEach, expect, test } from 'vitest'
import { LINE_KINDS, THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import { buildLinePath, buildLineShapes, lineControlPoint, lineNumberPosition } from './lines.ts'
import { polylineLength } from './polyline.ts'
import type { Shape } from './shapes.ts'
import * as items from './test-items.ts'
import type { Board, LineItem, LineKind } from './types.ts'

const line = (kind: LineItem['kind'], more: Partial<LineItem> = {}) =>
  items.line('a', { kind, y1: 0, y2: 0, ...more })
const shapes = (item: LineItem) => buildLineShapes(item, THEMES.dark, 1)
const strokes = (list: Shape[]) => list.filter(shape => 'stroke' in shape)
const texts = (list: Shape[]) => list.flatMap(shape => ('txt' in shape ? [shape] : []))

function onBoard(...items: LineItem[]) {
  boardContext.board = { view: 'area', items } as unknown as Board
}

afterEach(() => {
  boardContext.board = null
})

test('a pass is a straight stroke under an arrow head', () => {
  expect(buildLinePath(line('pass')).pts).toHaveLength(33)
  expect(shapes(line('pass'))).toEqual([
    { d: 'M0 0L9.34 0', stroke: '#4FC3F0', w: 0.2, dash: undefined },
    { d: 'M10 0L9.05 0.29L9.05 -0.29Z', fill: '#4FC3F0' },
  ])
})

test.each<[LineKind, Partial<LineItem>, number, number]>([
  ['pass', {}, 5, 0],
  ['pass', { cx: 0, cy: 0 }, 0, 0],
  ['lob', {}, 5, -2.4],
  ['bounce', {}, 6.2, 0],
  ['deflect', {}, 6, -2],
])('the control point of a %s %j is (%f, %f)', (kind, more, x, y) => {
  const point = lineControlPoint(line(kind, more))
  expect([point.x, point.y]).toEqual([expect.closeTo(x), expect.closeTo(y)])
})

test('a bouncing ball hops to the left of its way, twice', () => {
  const { pts, bounce } = buildLinePath(line('bounce'))
  expect(bounce).toEqual({ x: 6.2, y: 0 })
  expect(pts).toHaveLength(25 + 18)
  expect(pts.every(({ y }) => y <= 1e-9)).toBe(true)
})

test.each<[string, Partial<LineItem>]>([
  ['middle', { a2: { id: 'p', k: 8 } }],
  ['far side', { x2: 10.67, a2: { id: 'p', k: 2 } }],
])('an arrow to the %s of a person’s token ends at the edge, so that its head can be seen', (_, more) => {
  const pass = line('pass', more)
  const person = { id: 'p', t: 'tok', kind: 'pl', color: 'auto', x: 10, y: 0, rot: 0 } as const
  boardContext.board = { view: 'area', items: [pass, person] } as unknown as Board
  expect(buildLinePath(pass).pts.at(-1)).toEqual({ x: expect.closeTo(9.35, 2), y: 0 })
  expect(buildLinePath({ ...pass, a2: undefined }).pts.at(-1)?.x).toBe(pass.x2)
})

test('a pass and the pass back run side by side, each on its right', () => {
  const there = line('pass')
  const back = line('pass', { id: 'b', x1: 10.2, y1: 0.1, x2: 0.1, y2: -0.2 })
  onBoard(there, back)
  const ends = (item: LineItem) => {
    const { pts } = buildLinePath(item, 1)
    return [pts[0]!, pts.at(-1)!].map(({ x, y }) => [Number(x.toFixed(2)), Number(y.toFixed(2))])
  }
  expect(ends(there)).toEqual([
    [0.04, 0.3],
    [10.09, 0.45],
  ])
  expect(ends(back)).toEqual([
    [10.11, -0.35],
    [0.06, -0.5],
  ])
  // A sample in the palette, which is on no board, isn't moved aside, nor is a pass that comes back as a high ball.
  expect(ends(line('pass', { id: 'sample' }))[0]).toEqual([0, 0])
  onBoard(there, { ...back, kind: 'lob' })
  expect(ends(there)[0]).toEqual([0, 0])
})

test('a movement shows in its last stretch what the goalkeeper does there', () => {
  const dive = shapes(line('gk', { fin: 'catch', n: 2 }))
  const [way, last] = strokes(dive)
  expect(way).toMatchObject({ d: 'M0 0L6.9 0', dash: '0.01 0.55' })
  expect(last).toMatchObject({ d: 'M6.9 0L9.7 0', dash: undefined })
  expect(texts(dive)[0]).toMatchObject({ txt: '2', x: 3 })

  const unknown = shapes(line('gk', { fin: 'constructor' as never, n: 2 }))
  expect(strokes(unknown)[0]).toMatchObject({ dash: '0.01 0.55' })
  expect(texts(unknown)[0]).toMatchObject({ x: 5 })
})

test('a number that was moved away stays connected to its arrow by a thin line', () => {
  const moved = line('pass', { n: 7, nt: 0.2, ndx: 0, ndy: 3 })
  expect(lineNumberPosition(moved, buildLinePath(moved).pts)).toEqual({ x: 2, y: 3 })
  const plain = shapes(line('pass', { n: 7 }))
  expect(shapes(moved)).toHaveLength(plain.length + 1)
})

test('a dribble swings, but never into its arrow head', () => {
  const path = (x2: number) => (shapes(line('dribble', { x2 }))[0] as { d: string }).d
  expect(path(1.4)).toBe('M0 0L0.74 0')
  const swings = [...path(10).matchAll(/L([^ L]+) ([^ L]+)/g)].map(
    ([, x, y]) => [Number(x), Number(y)] as const,
  )
  expect(Math.max(...swings.map(([, y]) => Math.abs(y)))).toBeCloseTo(0.32, 1)
  expect(swings.filter(([x]) => x > 9.34 - 1.49).every(([, y]) => y === 0)).toBe(true)
})

test('the shapes of a line without length contain no NaN', () => {
  for (const kind of Object.keys(LINE_KINDS) as LineKind[]) {
    const dot = line(kind, { x2: 0, n: 1, fin: 'deflect', off: 0.5 })
    onBoard(dot, { ...dot, id: 'b' })
    expect(JSON.stringify(shapes(dot))).not.toMatch(/NaN|null/)
    expect(polylineLength(buildLinePath(dot).pts)).toBeLessThan(1)
  }
})
