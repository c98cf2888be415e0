import { expect, test } from 'vitest'
import { maskDmy, parseDmy, stepMonth } from './date-text.ts'

test.each([
  ['29/02/2024', '2024-02-29'],
  ['31/02/2025', ''],
  ['01/01/1900', '1900-01-01'],
  ['31/12/1899', ''],
  ['31/12/9999', ''],
  ['1/2/2025', ''],
  ['', ''],
])('%s is the date "%s"', (text, date) => expect(parseDmy(text)).toBe(date))

test.each([
  ['15', '15'],
  ['1503202', '1503202'],
  ['15032025', '15/03/2025'],
  ['150320259', '15/03/2025'],
  ['15/03/', '15/03'],
  ['15/03/225', '15/03/225'],
  ['a1b5', '15'],
])('after typing "%s", the field shows "%s"', (typed, shown) => expect(maskDmy(typed)).toBe(shown))

test('the month after December, or before January, is in another year', () => {
  expect([stepMonth('2025-12', 1), stepMonth('2026-01', -1)]).toEqual(['2026-01', '2025-12'])
})

test("each digit lands in its place, even if the phone's keyboard doesn't notice the slashes", () => {
  const press = (shown: string, digit: string, at: number) =>
    maskDmy(shown.slice(0, at) + digit + shown.slice(at))
  expect([...'15032025'].reduce(press, '')).toBe('15/03/2025')
})
