import { expect, test } from 'vitest'
import { playWindow } from './play-window.ts'
import { round2 } from './points.ts'
import * as items from './test-items.ts'
import type { BoardItem, Sketch } from './types.ts'

const token = (x: number, y: number) => items.token('t', { x, y })
const sketch = (p: number[]): Sketch => ({ v: 1, s: [{ id: 's', t: 'pen', c: 'auto', p }] })

test('a picture comes closer to the play, and never leaves the view', () => {
  const shown = (...items: BoardItem[]) => playWindow('area', items).map(round2)
  expect(shown()).toEqual([-26, -5.5, 52, 33])
  expect(shown(token(0, 11))).toEqual([-10.4, 4.4, 20.8, 13.2])
  expect(shown(token(-25, 27))).toEqual([-26, 14.3, 20.8, 13.2])
  expect(shown(token(-25, 0), token(25, 27))).toEqual([-26, -5.5, 52, 33])
  const [x, y, w, h] = playWindow('area', [token(-10, 5), token(10, 5)], sketch([0, 5, 0, 17]))
  expect(w / h).toBeCloseTo(52 / 33)
  expect([x <= -13, x + w >= 13, y <= 2, y + h >= 20]).toEqual([true, true, true, true])
})
