import { expect, test } from 'vitest'
import { deepClone } from '../../model/records.ts'
import { line, material, token, zone } from '../../model/test-items.ts'
import type { BoardItem, LineItem, Point } from '../../model/types.ts'
import { openTestBoard } from '../items/test-board.ts'
import { applyHandleDrag, moveLineEnd } from './handles.ts'

/** Drags a handle of the first item, from `press` to `to`, and answers the item. */
function drag(key: string, items: BoardItem[], to: Point, press = { x: 1, y: 10 }): BoardItem {
  openTestBoard(items)
  const item = items[0]!
  applyHandleDrag(item, key, { copy: deepClone(item), press }, to)
  return item
}

test.each<[string, string, BoardItem, [number, number], object]>([
  ['a person looks at the finger', 'rot', token('a'), [0, 20], { rot: 90 }],
  ['near 45° counts as 45°', 'rot', token('a'), [10, 19], { rot: 45 }],
  ['39° stay 39°', 'rot', token('a'), [10, 10 + 10 * Math.tan((39 * Math.PI) / 180)], { rot: 39 }],
  ['everything else has its handle above', 'rot', material('a'), [10, 10], { rot: 90 }],
  ['twice as far is twice as large', 'scale', token('a', { s: 1.2 }), [0, 12], { s: 2.4 }],
  ['up to three times', 'scale', token('a'), [0, 30], { s: 3 }],
  [
    'a label follows the finger',
    'lbl',
    token('a', { label: 'P1', la: 't' }),
    [1.7, 10],
    { lo: { x: 1, y: -1.47 } },
  ],
])('%s', (_, key, item, [x, y], after) => {
  expect(drag(key, [item], { x, y })).toMatchObject(after)
})

test.each<[string, object, [number, number], [number, number], object]>([
  ['about its middle', {}, [2, 11], [5, 13], { x: 0, y: 10, w: 10, h: 6 }],
  ['wherever the finger holds the corner', {}, [3, 12], [6, 14], { w: 10, h: 6 }],
  ['along its own sides', { rot: 90 }, [-1, 12], [-3, 15], { w: 10, h: 6 }],
  ['to no less than a metre', {}, [2, 11], [0.1, 10.1], { w: 1, h: 1 }],
  ['as round as it was', { shape: 'circle', h: 4 }, [2, 12], [3, 14], { w: 7.07, h: 7.07 }],
])('a zone is sized %s', (_, shape, [px, py], [x, y], after) => {
  expect(drag('size', [zone('a', shape)], { x, y }, { x: px, y: py })).toMatchObject(after)
})

test.each<[string, string, object, [number, number], object]>([
  ['the ball goes to the finger', 'bball', { ball: true }, [5, 10], { bp: 2 }],
  [
    'and is stored only away from its usual place',
    'bball',
    { ball: true, bp: 2 },
    [5, 15],
    { bp: undefined },
  ],
  ['not where the step number is', 'bball', { ball: true, pg: 'p' }, [-5, 5], { bp: undefined }],
  ['a badge goes into the quarter of the finger', 'bstep', { pg: 'p' }, [-1, 11], { sc: 'bl' }],
  ['back to its usual corner', 'bstep', { pg: 'p', sc: 'bl' }, [-1, 9], { sc: undefined }],
  ['not onto the other badge', 'bstep', { pg: 'p', act: 'catch' }, [1, 9], { sc: undefined }],
  ['not onto the ball', 'bact', { act: 'catch', ball: true }, [1, 11], { ac: undefined }],
])('badges: %s', (_, key, before, [x, y], after) => {
  const item = drag(key, [token('a', before)], { x, y })
  expect({ bp: undefined, sc: undefined, ac: undefined, ...item }).toMatchObject(after)
})

test.each<[string, string, object, [number, number], object]>([
  ['along the line', 'num', { n: 1 }, [3, 10.2], { nt: 0.3, ndx: undefined }],
  [
    'the middle is the usual place',
    'num',
    { n: 1, nt: 0.3, ndx: 1, ndy: 1 },
    [5.2, 10],
    { nt: undefined, ndx: undefined },
  ],
  ['but not where the goalkeeper acts', 'num', { n: 1, kind: 'gk', fin: 'dive' }, [5, 10], { nt: 0.5 }],
  ['beside the line', 'num', { n: 1 }, [3, 12], { nt: 0.3, ndx: 0, ndy: 2 }],
  ['the middle of the curve goes as far as the finger', 'mid', {}, [1, 13], { cx: 5, cy: 16 }],
  ['a bounce too', 'mid', { kind: 'bounce' }, [0.8, 13], { cx: 6, cy: 13 }],
  [
    'one bend of several',
    'q1',
    {
      pts: [
        { x: 2, y: 8 },
        { x: 8, y: 8 },
      ],
    },
    [7, 13],
    {
      pts: [
        { x: 2, y: 8 },
        { x: 7, y: 13 },
      ],
    },
  ],
])('lines: %s', (_, key, before, [x, y], after) => {
  const item = drag(key, [line('a', before)], { x, y })
  expect({ nt: undefined, ndx: undefined, ...item }).toMatchObject(after)
})

test('a line’s end is tied to what it meets, and never comes to lie on the other end', () => {
  const item = line('l', { a2: { id: 'a', k: 8 } })
  openTestBoard([item, token('a', { x: 20, y: 10 })], { grid: 5 })
  expect(moveLineEnd(item, '2', { x: 20.1, y: 10 })).toMatchObject({ id: 'a', k: 8 })
  expect(moveLineEnd(item, '2', { x: 4.4, y: 14.2 })).toBeNull()
  expect(item).toMatchObject({ x2: 5, y2: 15 })
  expect(item).not.toHaveProperty('a2')
  moveLineEnd(item, '2', { x: 1.2, y: 10 })
  expect(item).toMatchObject({ x2: 1.2, y2: 10 })
})

test('a shot is lengthened along its cone', () => {
  const shot: LineItem = line('l', { cn: 'c' })
  openTestBoard([
    shot,
    { id: 'c', t: 'cone', color: 'auto', a: { post: 0 }, b: { post: 1 }, s: { id: 'a' } },
    token('a', { y: 20 }),
  ])
  for (const [y, share] of [
    [5, 0.75],
    [30, 0.1],
  ] as const) {
    moveLineEnd(shot, '2', { x: 1, y })
    expect(shot.cf).toBe(share)
  }
})
