import { expect, test } from 'vitest'
import { ICON_SET, iconSvg, smallIconSvg, UI_ICONS } from './icons.ts'

test('every icon is a drawing of its own', () => {
  // Raise the number when you add an icon.
  expect(Object.keys(ICON_SET)).toHaveLength(30)
  expect(Object.keys(UI_ICONS)).toHaveLength(37)
  for (const table of [Object.values(ICON_SET).map(icon => icon.drawing), Object.values(UI_ICONS)]) {
    expect(new Set(table.map(String)).size).toBe(table.length)
    for (const drawing of table) expect(String(drawing)).toMatch(/<(path|rect|circle)\b/)
  }
})

test('redo is the mirror image of undo', () => {
  const undo = String(UI_ICONS.undo)
  const redo = String(UI_ICONS.redo)
  const inside = (icon: string) => icon.replace(/^<svg[^>]*>|<\/svg>$/g, '')
  expect(redo).toBe(
    undo.replace(inside(undo), `<g transform="translate(24 0) scale(-1 1)">${inside(undo)}</g>`),
  )
})

test.each([
  ['candado', String(iconSvg('candado', 'sm'))],
  // Only `UI_ICONS` has this key; its drawing is that of "copiar" in `ICON_SET`.
  ['copy', String(iconSvg('copiar', 'sm'))],
  ['nada', ''],
  ['constructor', ''],
])('smallIconSvg looks "%s" up in both tables, and returns nothing if it is in neither', (key, markup) => {
  expect(String(smallIconSvg(key))).toBe(markup)
})
