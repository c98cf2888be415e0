import { expect, test } from 'vitest'
import { paletteIconSvg } from './palette-icons.ts'
import { searchTools } from './tool-catalog.ts'

test('every tool has a picture of its own, which is made only once', () => {
  const tools = searchTools('')
  expect(new Set(tools.map(key => String(paletteIconSvg(key)))).size).toBe(tools.length - SAME)
  for (const key of tools) expect(paletteIconSvg(key)).toBe(paletteIconSvg(key))
})

/** How many tools have the same picture as another: a goal kick is drawn like any high ball. */
const SAME = 1

test.each([
  ['tok:gk', '1'],
  ['tok:gkw', '1'],
  ['tok:aux', ''],
  ['tok:co', 'E'],
  ['tok:cog', 'EP'],
])('the text in the picture of %s is "%s"', (key, number) => {
  expect(String(paletteIconSvg(key)).match(/<text[^>]*>([^<]*)/)?.[1] ?? '').toBe(number)
})
