import { expect, test } from 'vitest'
import { paletteIconSvg } from './palette-icons.ts'
import { searchTools } from './tool-catalog.ts'

test('every tool has a picture of its own, made once', () => {
  const tools = searchTools('')
  expect(new Set(tools.map(key => String(paletteIconSvg(key)))).size).toBe(tools.length - SAME)
  for (const key of tools) expect(paletteIconSvg(key)).toBe(paletteIconSvg(key))
})

/** A goal kick flies like any high ball, and is drawn like one. */
const SAME = 1

test.each([
  ['tok:gk', '1'],
  ['tok:gkw', '1'],
  ['tok:aux', ''],
  ['tok:co', 'E'],
  ['tok:cog', 'EP'],
])('%s shows "%s"', (key, number) => {
  expect(String(paletteIconSvg(key)).match(/<text[^>]*>([^<]*)/)?.[1] ?? '').toBe(number)
})
