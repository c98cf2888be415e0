import { expect, test } from 'vitest'
import { playWindow } from './play-window.ts'
import { round2 } from './points.ts'
import * as items from './test-items.ts'
import type { BoardItem, Sketch } from './types.ts'

const token = (x: number, y: number) => items.token('t', { x, y })
const sketch = (p: number[]): Sketch => ({ v: 1, s: [{ id: 's', t: 'pen', c: 'auto', p }] })

test('a picture zooms in on the play, and never leaves the view', () => {
  const shown = (...items: BoardItem[]) => playWindow('area', items).map(round2)
  expect(shown()).toEqual([-26, -5.5, 52, 33])
  expect(shown(token(0, 11))).toEqual([-10.4, 4.4, 20.8, 13.2])
  expect(shown(token(-25, 27))).toEqual([-26, 14.3, 20.8, 13.2])
  expect(shown(token(-25, 0), token(25, 27))).toEqual([-26, -5.5, 52, 33])
  const [x, y, w, h] = playWindow('area', [token(-10, 5), token(10, 5)], sketch([0, 5, 0, 17]))
  expect(w / h).toBeCloseTo(52 / 33)
  expect([x <= -13, x + w >= 13, y <= 2, y + h >= 20]).toEqual([true, true, true, true])
})

test('the play keeps clear of the legend, where the view has room for that', () => {
  const play = [token(0, 1), token(-11, 14), token(11, 14)]
  const [x, y, w, h] = playWindow('area', play, undefined, { corner: 'bl', size: [0.24, 0.14] })
  expect(x + 0.24 * w < -12 || y + h - 0.14 * w > 15).toBe(true)
  expect([x <= -14, x + w >= 14, y <= -2, y + h >= 17, w < 45]).toEqual([true, true, true, true, true])

  const inCorner = [token(-25, 27)]
  expect(playWindow('area', inCorner, undefined, { corner: 'bl', size: [0.24, 0.14] })).toEqual(
    playWindow('area', inCorner),
  )
})
