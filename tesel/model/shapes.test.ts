import { expect, test } from 'vitest'
import { shapesToSvg } from './shapes.ts'

test('escapes texts, colours and paths, so that none becomes markup', () => {
  const markup = String(
    shapesToSvg([
      { txt: '<b>&', x: 0, y: 0, fs: 1, color: 'red"/><image href="x" onerror="alert(1)' },
      { d: 'M0 0"><script>', stroke: '#FFFFFF', w: Number.NaN },
    ]),
  )
  expect(markup).not.toMatch(/<(image|script|b>)/)
  expect(markup).toContain('stroke-width="0"')
  expect(markup).toContain('&lt;b&gt;&amp;')
})

test('moves and scales a shape as a whole', () => {
  const [shape] = [{ d: 'M0 0H1', stroke: 'red', w: 4, dash: '', tf: { x: 1.234, y: -2, s: 0.012345 } }]
  expect(String(shapesToSvg([shape!]))).toBe(
    '<g transform="translate(1.23 -2) scale(0.0123)"><path d="M0 0H1" fill="none" stroke="red" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"/></g>',
  )
})
