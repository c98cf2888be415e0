import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { anchorKey, anchorPoints, findNearestAnchor } from './anchors.ts'
import { boardContext } from './context.ts'
import { resolveAnchors } from './resolve-anchors.ts'
import { clearSnapFeedback, snapFeedback } from './snap-feedback.ts'
import * as items from './test-items.ts'
import type { Board, BoardItem, LineItem, MaterialItem, ZoneItem } from './types.ts'

const token = (id: string, x: number, y: number) => items.token(id, { x, y })
const line = (id: string, more: Partial<LineItem>) => items.line(id, { y1: 0, x2: 5, y2: 0, ...more })
const zone = (more: Partial<ZoneItem>) => items.zone('z', { x: 10, w: 8, h: 4, ...more })
/** How far from a person's centre a line ends. */
const RIM = 0.85 * 0.7 * 1.12

function open(...items: BoardItem[]) {
  boardContext.board = { view: 'area', items } as unknown as Board
}
const rounded = (points: { x: number; y: number }[]) =>
  points.map(({ x, y }) => [Math.round(x * 100) / 100 + 0, Math.round(y * 100) / 100 + 0])
const ends = ({ x1, y1, x2, y2 }: LineItem) =>
  rounded([
    { x: x1, y: y1 },
    { x: x2, y: y2 },
  ])

beforeEach(() => open())
afterEach(() => {
  boardContext.board = null
})

test('an item has anchors at its corners, at its posts or around its rim, and a last one in its middle', () => {
  expect(rounded(anchorPoints(zone({ rot: 90 })))).toEqual([
    [12, 6],
    [12, 14],
    [8, 14],
    [8, 6],
    [10, 10],
  ])
  expect(rounded(anchorPoints(zone({ shape: 'ellipse' })))).toEqual([
    [10, 8],
    [14, 10],
    [10, 12],
    [6, 10],
    [10, 10],
  ])
  expect(anchorPoints(zone({ shape: 'circle' }))).toHaveLength(9)
  const goal: MaterialItem = { id: 'g', t: 'mat', kind: 'goal', color: 'auto', x: 0, y: 20, rot: 180 }
  expect(rounded(anchorPoints(goal))).toEqual([
    [3.66, 19],
    [-3.66, 19],
    [0, 19],
  ])
  expect(rounded(anchorPoints(token('a', 1, 1))).at(0)).toEqual([1, 0.33])
})

test('a dragged line end finds an anchor within 16 pixels, but none that is tied to its own line', () => {
  const dragged = line('dragged', { x1: 0, x2: 9 })
  const tied = line('tied', { x1: 9, x2: 20, a1: { id: 'next', e: '1' } })
  const next = line('next', { x1: 9, x2: 30, a1: { id: 'dragged', e: '2' } })
  open(token('a', 5, 5), dragged, tied, next, line('dim', { kind: 'dim', x1: 40 }))
  expect(findNearestAnchor({ x: 5.1, y: 5 })).toEqual({ id: 'a', k: 8, x: 5, y: 5 })
  expect(findNearestAnchor({ x: 5.1, y: 5 }, 'a')).toBeNull()
  expect(findNearestAnchor({ x: 7.3, y: 5 })).toBeNull()
  expect(findNearestAnchor({ x: 9, y: 0 }, null, 'dragged')).toBeNull()
  expect(findNearestAnchor({ x: 20, y: 0.1 }, null, 'dragged')).toMatchObject({ id: 'tied', e: '2' })
  expect(findNearestAnchor({ x: 40, y: 0 })).toBeNull()
  expect([anchorKey({ id: 'a', k: 'a' }), anchorKey({ id: 'l', e: '2' }), anchorKey(null)]).toEqual([
    'a.a',
    'l.e2',
    null,
  ])
})

test('a pass follows the people at its ends, from rim to rim', () => {
  const pass = line('pass', { a1: { id: 'a', k: 'a' }, a2: { id: 'b', k: 'a' } })
  const [a, b] = [token('a', 0, 0), token('b', 10, 0)]
  open(a, b, pass)
  resolveAnchors()
  expect(ends(pass)).toEqual(
    rounded([
      { x: RIM, y: 0 },
      { x: 10 - RIM, y: 0 },
    ]),
  )
  b.x = 0
  b.y = 10
  resolveAnchors()
  expect(ends(pass)).toEqual(
    rounded([
      { x: 0, y: RIM },
      { x: 0, y: 10 - RIM },
    ]),
  )
  // Between people on the same spot there is no direction: the ends lie in their middle, and must not become NaN.
  b.y = 0
  resolveAnchors()
  expect(ends(pass)).toEqual([
    [0, 0],
    [0, 0],
  ])
})

test('an arc keeps its shape when its receiver is moved, even onto the thrower and away again', () => {
  const arc = line('arc', {
    kind: 'lob',
    a1: { id: 'a', k: 8 },
    a2: { id: 'b', k: 8 },
    x2: 10,
    cx: 5,
    cy: -3,
  })
  const b = token('b', 10, 0)
  open(token('a', 0, 0), b, arc)
  for (const [x, y, cx, cy] of [
    [0, 20, 6, 10],
    [10, 0, 5, -3],
    [0, 0, 0, -0.3],
    [10, 0, 5, -3],
  ] as const) {
    Object.assign(b, { x, y })
    resolveAnchors()
    expect(rounded([{ x: arc.cx!, y: arc.cy! }])).toEqual([[cx, cy]])
  }
  // A bounce has its control point where the ball touches the ground: this stays when an end moves.
  Object.assign(arc, { kind: 'bounce' })
  b.y = 9
  resolveAnchors()
  expect(arc).toMatchObject({ y2: 9, cx: expect.closeTo(5), cy: expect.closeTo(-3) })
})

test('an arc from rim to rim has its old shape again after one person was dragged slowly over the other', () => {
  const bend = { x1: -5.5, y1: 0, x2: 5.5, y2: 0, cx: 0, cy: -6 }
  const arc = line('arc', { kind: 'lob', ...bend, a1: { id: 'a', k: 'a' }, a2: { id: 'b', k: 'a' } })
  const b = token('b', 6, 0)
  open(token('a', -6, 0), b, arc)
  resolveAnchors()
  const { cx, cy } = arc
  for (let step = -60; step <= 60; step++) {
    b.x = Math.abs(step) / 5 - 6
    resolveAnchors()
  }
  expect(arc).toMatchObject({ cx: expect.closeTo(cx!, 1), cy: expect.closeTo(cy!, 1) })
})

test('a token takes along a whole chain of lines that are tied to each other', () => {
  const chain = [3, 2, 1].map(i =>
    line(`l${i}`, { x1: 100, a1: i === 1 ? { id: 'a', k: 8 } : { id: `l${i - 1}`, e: '1' } }),
  )
  open(...chain, token('a', 7, 3))
  resolveAnchors()
  expect(chain.map(({ x1, y1 }) => [x1, y1])).toEqual([
    [7, 3],
    [7, 3],
    [7, 3],
  ])
})

test('a link that leads nowhere is removed, and the end of the line stays in place', () => {
  const loose = line('l', { a1: { id: 'gone', k: 0 }, a2: { id: 'l', e: '1' } })
  const onText = line('m', { a1: { id: 't', k: 0 }, cn: 'gone', cf: 0.5 })
  open(loose, onText, { id: 't', t: 'text', color: 'auto', x: 1, y: 1, rot: 0, text: 'a' })
  resolveAnchors()
  expect([loose, onText]).toEqual([line('l', {}), line('m', {})])
})

test('a line there and a line back run side by side, and change sides if they cross once one is bent', () => {
  const there = line('there', { off: 0.5, a1: { id: 'a', k: 8 }, a2: { id: 'b', k: 8 } })
  const back = line('back', { off: 0.5, a1: { id: 'b', k: 8 }, a2: { id: 'a', k: 8 } })
  open(token('a', -5, 10), token('b', 5, 10), there, back)
  resolveAnchors()
  expect([ends(there), ends(back)]).toEqual([
    [
      [-5, 10.5],
      [5, 10.5],
    ],
    [
      [5, 9.5],
      [-5, 9.5],
    ],
  ])

  Object.assign(there, { cx: 0, cy: 6 })
  resolveAnchors()
  expect([there.off, back.off]).toEqual([-0.5, -0.5])
  expect(ends(there)).toEqual([
    [-5, 9.5],
    [5, 9.5],
  ])
  resolveAnchors()
  expect(there.off).toBe(-0.5)
})

test('the device vibrates once each time a drag snaps to something new', () => {
  const vibrate = vi.fn()
  vi.stubGlobal('navigator', { vibrate })
  for (const target of ['a', 'a', 'b', null, 'b']) snapFeedback('m', target)
  expect(vibrate.mock.calls).toEqual([[30], [30], [30]])
  clearSnapFeedback('m')
  snapFeedback('m', 'b')
  expect(vibrate).toHaveBeenCalledTimes(4)
  vi.unstubAllGlobals()
})
