import { expect, test } from 'vitest'
import { colourAlpha, isDark } from './hover.ts'

test.each([
  ['rgb(200, 38, 46)', 1, true],
  ['rgb(255, 255, 255)', 1, false],
  ['rgba(0, 0, 0, 0.07)', 0.07, false],
  ['color(srgb 0.1 0.1 0.1 / 0.9)', 0.9, true],
  ['color(srgb 0.9 0.9 0.9)', 1, false],
  ['transparent', 0, false],
  ['', 0, false],
  ['oklch(0.5 0.1 20)', 1, false],
])('reads the opacity of "%s", and whether it is dark', (colour, alpha, dark) => {
  expect([colourAlpha(colour), isDark(colour)]).toEqual([alpha, dark])
})
