import { expect, test } from 'vitest'
import type { SketchStroke } from '../../model/types.ts'
import { enclosedArea } from './fill-area.ts'

const stroke = (t: SketchStroke['t'], ...p: number[]): SketchStroke => ({ id: '', t, c: 'auto', p })
const square = stroke('re', 0, 0, 10, 8)

/** Area of the filled outlines in square metres; holes count against it. */
function filledArea(strokes: SketchStroke[], x: number, y: number): number | string {
  const answer = enclosedArea(strokes, { x, y }, 1)
  if (typeof answer === 'string') return answer
  const areas = answer.d
    .split('M')
    .slice(1)
    .map(ring => {
      const p = ring.match(/-?[\d.]+/g)!.map(Number)
      let twice = 0
      for (let i = 0; i < p.length; i += 2) {
        const next = (i + 2) % p.length
        twice += p[i]! * p[next + 1]! - p[next]! * p[i + 1]!
      }
      return twice / 2
    })
  return areas.reduce((sum, area) => sum + area, 0)
}

const share = (found: number | string, meant: number) => Number(found) / meant

test('the area reaches the middle of the strokes around it', () => {
  expect(share(filledArea([square], 5, 4), 80)).toBeCloseTo(1, 1)
  expect(share(filledArea([stroke('ci', 0, 0, 5, 0)], 1, 1), Math.PI * 25)).toBeCloseTo(1, 1)
})

test('a ring between two circles keeps its hole', () => {
  const ring = [stroke('ci', 0, 0, 6, 0), stroke('ci', 0, 0, 3, 0)]
  expect(share(filledArea(ring, 4.5, 0), Math.PI * (36 - 9))).toBeCloseTo(1, 1)
  expect(share(filledArea(ring, 0, 0), Math.PI * 9)).toBeCloseTo(1, 1)
})

test.each([
  ['outside everything', [square], 20, 20, 'open'],
  ['just outside the strokes', [square], 11, 4, 'open'],
  ['on a stroke', [square], 0.05, 4, 'stroke'],
  ['with nothing drawn', [], 0, 0, 'open'],
  ['where a side is missing', [stroke('pen', 0, 0, 10, 0, 10, 8, 0, 8)], 5, 4, 'open'],
  ['inside a fill whose strokes are gone', [{ ...square, t: 'fl' as const }], 5, 4, 'open'],
])('a tap %s fills nothing', (_, strokes, x, y, answer) => {
  expect(filledArea(strokes, x, y)).toBe(answer)
})

test('a gap of a third of the stroke’s width counts as closed, one of twice its width does not', () => {
  const open = (gap: number) => [
    stroke('ln', 0, 0, 10, 0),
    stroke('ln', 10, 0, 10, 8),
    stroke('ln', 10, 8, 0, 8),
    // Round ends of .125 reach into the gap from both sides.
    stroke('ln', 0, 8, 0, 0.25 + gap),
  ]
  expect(share(filledArea(open(0.08), 5, 4), 80)).toBeCloseTo(1, 1)
  expect(filledArea(open(0.5), 5, 4)).toBe('open')
})
