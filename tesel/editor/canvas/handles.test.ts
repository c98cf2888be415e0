import { expect, test } from 'vitest'
import { deepClone } from '../../model/records.ts'
import { line, material, token, zone } from '../../model/test-items.ts'
import type { BoardItem, LineItem, Point } from '../../model/types.ts'
import { openTestBoard } from '../items/test-board.ts'
import { applyHandleDrag, moveLineEnd } from './handles.ts'

/** Drags a handle of the first item, from `press` to `to`, and returns the item. */
function drag(key: string, items: BoardItem[], to: Point, press = { x: 1, y: 10 }): BoardItem {
  openTestBoard(items)
  const item = items[0]!
  applyHandleDrag(item, key, { copy: deepClone(item), press }, to)
  return item
}

test.each<[string, string, BoardItem, [number, number], object]>([
  ['a person turns to face the finger', 'rot', token('a'), [0, 20], { rot: 90 }],
  ['an angle near 45° becomes 45°', 'rot', token('a'), [10, 19], { rot: 45 }],
  ['an angle of 39° stays', 'rot', token('a'), [10, 10 + 10 * Math.tan((39 * Math.PI) / 180)], { rot: 39 }],
  ['other items turn their top to the finger', 'rot', material('a'), [10, 10], { rot: 90 }],
  ['twice as far out makes it twice as large', 'scale', token('a', { s: 1.2 }), [0, 12], { s: 2.4 }],
  ['items grow to three times their size at most', 'scale', token('a'), [0, 30], { s: 3 }],
  [
    'a label follows the finger',
    'lbl',
    token('a', { label: 'P1', la: 't' }),
    [1.7, 10],
    { lo: { x: 1, y: -1.47 } },
  ],
])('dragging a handle: %s', (_, key, item, [x, y], after) => {
  expect(drag(key, [item], { x, y })).toMatchObject(after)
})

test.each<[string, object, [number, number], [number, number], object]>([
  ['around its middle', {}, [2, 11], [5, 13], { x: 0, y: 10, w: 10, h: 6 }],
  ['by as much as the finger moves, wherever it took the corner', {}, [3, 12], [6, 14], { w: 10, h: 6 }],
  ['along its own sides if it is turned', { rot: 90 }, [-1, 12], [-3, 15], { w: 10, h: 6 }],
  ['to no less than a metre', {}, [2, 11], [0.1, 10.1], { w: 1, h: 1 }],
  ['as a circle if it was one', { shape: 'circle', h: 4 }, [2, 12], [3, 14], { w: 7.07, h: 7.07 }],
])('a zone is resized %s', (_, shape, [px, py], [x, y], after) => {
  expect(drag('size', [zone('a', shape)], { x, y }, { x: px, y: py })).toMatchObject(after)
})

test.each<[string, string, object, [number, number], object]>([
  ['the ball goes to the finger', 'bball', { ball: true }, [5, 10], { bp: 2 }],
  ['the ball’s usual place is not stored', 'bball', { ball: true, bp: 2 }, [5, 15], { bp: undefined }],
  ['the ball avoids the step number', 'bball', { ball: true, pg: 'p' }, [-5, 5], { bp: undefined }],
  ['a badge goes to the corner where the finger is', 'bstep', { pg: 'p' }, [-1, 11], { sc: 'bl' }],
  ['a badge’s usual corner is not stored', 'bstep', { pg: 'p', sc: 'bl' }, [-1, 9], { sc: undefined }],
  ['a badge avoids the other one', 'bstep', { pg: 'p', act: 'catch' }, [1, 9], { sc: undefined }],
  ['a badge avoids the ball', 'bact', { act: 'catch', ball: true }, [1, 11], { ac: undefined }],
])('badges: %s', (_, key, before, [x, y], after) => {
  const item = drag(key, [token('a', before)], { x, y })
  expect({ bp: undefined, sc: undefined, ac: undefined, ...item }).toMatchObject(after)
})

test.each<[string, string, object, [number, number], object]>([
  ['the number moves along the line', 'num', { n: 1 }, [3, 10.2], { nt: 0.3, ndx: undefined }],
  [
    'the number’s usual place in the middle is not stored',
    'num',
    { n: 1, nt: 0.3, ndx: 1, ndy: 1 },
    [5.2, 10],
    { nt: undefined, ndx: undefined },
  ],
  [
    'the number’s place in the middle is stored if the line has an end action',
    'num',
    { n: 1, kind: 'gk', fin: 'dive' },
    [5, 10],
    { nt: 0.5 },
  ],
  ['the number can stand beside the line', 'num', { n: 1 }, [3, 12], { nt: 0.3, ndx: 0, ndy: 2 }],
  ['the middle of a curve moves as far as the finger', 'mid', {}, [1, 13], { cx: 5, cy: 16 }],
  ['a bounce moves as far as the finger', 'mid', { kind: 'bounce' }, [0.8, 13], { cx: 6, cy: 13 }],
  [
    'only the dragged bend moves',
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

test('the end of a shot line stays on the axis of its shot cone, and off the shooter', () => {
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
