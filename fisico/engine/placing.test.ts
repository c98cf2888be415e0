import { expect, test } from 'vitest'
import { addMaterial, attachHint } from './placing.ts'
import { blank, type FigureItem } from './sheet.ts'

test.each<[kind: string, x: number, y: number, result: Partial<FigureItem>, hint: string]>([
  ['cono', 300, 230, { y: 270 }, ''],
  ['cono', 300, 190, { y: 190 }, ''],
  ['balon', 320, 265, { y: 250, att: null }, ''],
  // This is the hip's place, but the hands hang right beside it, and a ball goes to a hand.
  ['balon', 199, 155, { att: 'manoD' }, ''],
  ['chaleco', 199, 109, { att: 'cuello' }, ''],
  ['chaleco', 320, 100, { att: null }, 'Arrástralo a los hombros para engancharlo'],
  ['trx', 320, 100, { att: null }, 'Arrástralo a la mano para engancharlo'],
  ['arnes', 320, 100, { att: null }, 'Arrástralo a la cadera para engancharlo'],
  ['minibanda', 199, 155, { att: null }, ''],
])('new material stands, hangs or floats where it belongs: %s at %i, %i', (kind, x, y, result, hint) => {
  const sheet = blank()
  const placed = addMaterial(sheet, sheet.frames.ini, kind, [x, y], true)
  expect(placed).toMatchObject(result)
  expect(attachHint(placed)).toBe(hint)
  expect(addMaterial(sheet, sheet.frames.ini, kind, [x, y], false).att).toBeNull()
})

test('a new dumbbell is put into a hand that is less than 44 units away', () => {
  const sheet = blank()
  sheet.frames.ini.manoD = [260, 100]
  const put = (away: number) => addMaterial(sheet, sheet.frames.ini, 'mancuerna', [260 + away, 100], true).att
  expect([put(44), put(43)]).toEqual([null, 'manoD'])
})
