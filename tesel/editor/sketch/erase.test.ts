import { expect, test } from 'vitest'
import { THEMES } from '../../model/catalog.ts'
import { renderStrokeSvg } from '../../model/sketch.ts'
import type { SketchStroke } from '../../model/types.ts'
import { eraseStrokes } from './erase.ts'

const stroke = (fields: Partial<SketchStroke>): SketchStroke => ({ id: 'a', t: 'ln', c: 'auto', ...fields })

/** What is left of a stroke after one touch at (x, y) with a radius of .7. */
function left(fields: Partial<SketchStroke>, x: number, y: number) {
  const strokes = [stroke(fields)]
  const rest = eraseStrokes(strokes, { x, y }, 0.7, 1)
  return rest === strokes ? 'untouched' : rest.map(({ t, p, h }) => ({ t, p, ...(h && { h }) }))
}

test('an arrow is cut in two, and the part with the tip keeps the head', () => {
  expect(left({ p: [0, 0, 10, 0], h: 1 }, 5, 0)).toEqual([
    { t: 'pen', p: [0, 0, 4.3, 0] },
    { t: 'pen', p: [5.7, 0, 10, 0], h: 1 },
  ])
  expect(left({ p: [0, 0, 10, 0], h: 1 }, 10, 0)).toEqual([{ t: 'pen', p: [0, 0, 9.3, 0] }])
})

test('a rectangle that is cut becomes pen strokes along the rest of its sides, with sharp corners', () => {
  const [, sides] = eraseStrokes([stroke({ t: 're', p: [-5, 5, 5, 15] })], { x: 0, y: 5 }, 0.7, 1)
  expect(sides).toMatchObject({ t: 'pen', p: [0.7, 5, 5, 5, 5, 15, -5, 15, -5, 5] })
  const [, fewer] = eraseStrokes([sides!], { x: 5, y: 10 }, 0.7, 1)
  expect(String(renderStrokeSvg(fewer!, THEMES.dark, 1))).toContain('"M5 10.7L5 15L-5 15L-5 5"')
})

test.each([
  ['a dot', { t: 'pen', p: [0.1, 0] }, []],
  ['a dot farther off', { t: 'pen', p: [3, 0] }, 'untouched'],
  ['a marker', { t: 'mk', p: [0, 0, 3, 0], o: 0.4 }, [{ t: 'mk', p: [0.7, 0, 3, 0] }]],
  ['the inside of a circle', { t: 'ci', p: [0, 0, 5, 0] }, 'untouched'],
  ['a text', { t: 'tx', x: 1.4, y: 0, s: 'Hola' }, []],
  ['a text out of reach', { t: 'tx', x: 1.6, y: 0, s: 'Hola' }, 'untouched'],
  ['a stroke without points', { t: 'pen' }, 'untouched'],
] as const)('erasing at the origin: %s', (_, fields, rest) => {
  expect(
    left({ ...fields, p: 'p' in fields ? [...fields.p] : undefined } as Partial<SketchStroke>, 0, 0),
  ).toEqual(rest)
})
