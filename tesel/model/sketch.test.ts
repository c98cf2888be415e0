import { expect, test } from 'vitest'
import { renderSketchSvg, sketchStrokeWidth } from './sketch.ts'
import type { SketchStroke, Theme } from './types.ts'

const dark = { ink: '#FFFFFF', light: false } as Theme
const shown = (...strokes: Partial<SketchStroke>[]) =>
  String(
    renderSketchSvg(
      { v: 1, s: strokes.map(stroke => ({ id: 'a', c: 'auto', ...stroke })) as SketchStroke[] },
      dark,
      1,
    ),
  )

test('fills lie under lines and texts, whatever came first', () => {
  const markup = shown({ id: 'line', t: 'pen', p: [0, 0, 1, 1] }, { id: 'area', t: 'fl', d: 'M0 0H1V1Z' })
  expect(markup.indexOf('"area"')).toBeLessThan(markup.indexOf('"line"'))
})

test.each([
  ['a tap of the pen leaves a dot', { t: 'pen', p: [2, 3] }, 'd="M2 3L2 3"'],
  ['a pen line runs through the midpoints', { t: 'pen', p: [0, 0, 2, 2, 4, 0] }, 'd="M0 0Q2 2 3 1L4 0"'],
  ['a rectangle is closed', { t: 're', p: [0, 0, 2, 1] }, 'd="M0 0L2 0L2 1L0 1Z"'],
  [
    "a marker's line is half transparent",
    { t: 'mk', p: [0, 0, 9, 0] },
    'stroke-width="0.8" stroke-linecap="round" stroke-linejoin="round" stroke-opacity="0.4"',
  ],
  [
    "a marker's arrow head is opaque",
    { t: 'mk', p: [0, 0, 9, 0], h: 1 },
    '<path d="M9 0L5.8 1.28L5.8 -1.28Z" fill="#FFFFFF" stroke=',
  ],
  [
    'a text is bold and has the size of its thickness',
    { t: 'tx', x: 1, y: 1, s: '<3' },
    'font-size="1.6" font-family="Barlow,Arial,sans-serif" font-weight="700"',
  ],
] as const)('%s', (_, stroke, markup) => {
  expect(shown(stroke as unknown as SketchStroke)).toContain(markup)
})

test.each([
  ['ln', [1, 1]],
  ['ci', [1, 1]],
  ['pen', []],
  ['fl', [0, 0, 1, 1]],
] as const)('%s shows nothing without its points or path', (t, p) => {
  expect(shown({ t, p: [...p] })).toBe('<g pointer-events="none"></g>')
})

test('a missing or empty sketch is no markup at all', () => {
  expect(String(renderSketchSvg(undefined, dark, 1)) + shown()).toBe('')
})

test('widths follow thickness and view', () => {
  expect(sketchStrokeWidth({ t: 'ci', w: 3 }, 1.35)).toBeCloseTo(0.6075)
})
