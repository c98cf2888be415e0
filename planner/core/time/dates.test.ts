import { expect, test } from 'vitest'
import {
  addDays,
  DAY_NAMES_SHORT,
  dayLabel,
  formatDateDMY,
  formatDayMonth,
  hourMinuteText,
  isoDate,
  isoWeek,
  MONTH_ABBR,
  minutesOf,
  minutesToHhmm,
  parseIsoDate,
  shiftYears,
  shiftYearsSameWeekday,
  shortDateLabel,
  slotTimeText,
  weekdayIndex,
  weekStart,
} from './dates.ts'
import { addMonthsToDay, dayNumber, dayToIso } from './day-numbers.ts'

function table<A extends unknown[], R>(name: string, subject: (...input: A) => R, rows: [...A, R][]) {
  test.each(rows.map(row => [row.slice(0, -1) as A, row.at(-1) as R] as const))(
    `${name} of %j is %j`,
    (input, result) => expect(subject(...input)).toEqual(result),
  )
}

table('addDays', addDays, [
  ['2026-03-28', 2, '2026-03-30'],
  ['2026-01-01', -1, '2025-12-31'],
])
table('weekStart', weekStart, [
  ['2026-03-08', '2026-03-02'],
  ['2026-03-02', '2026-03-02'],
])
table('weekdayIndex', weekdayIndex, [
  ['2026-03-08', 6],
  ['1969-12-29', 0],
])
table('isoWeek', isoWeek, [
  ['2027-01-01', 53],
  ['2027-01-04', 1],
  ['2024-12-30', 1],
])
table('shiftYears', shiftYears, [
  ['2024-02-29', 1, '2025-02-28'],
  ['2024-02-29', 4, '2028-02-29'],
  ['2096-02-29', 4, '2100-02-28'],
  ['', 1, ''],
])
table('shiftYearsSameWeekday', shiftYearsSameWeekday, [
  ['2025-09-01', 1, '2026-08-31'],
  ['2024-02-29', 1, '2025-02-27'],
  ['2026-01-07', -1, '2025-01-08'],
  ['', 1, ''],
])
table('formatDateDMY', formatDateDMY, [
  ['2026-03-05', '05/03/2026'],
  ['2026-3', ''],
  ['', ''],
])
table('formatDayMonth', formatDayMonth, [
  ['2026-03-05', '05/03'],
  ['', ''],
])
table('shortDateLabel', shortDateLabel, [
  ['2026-09-05', '5 sep 2026'],
  ['', ''],
])
table('minutesOf', minutesOf, [
  ['18:30', 1110],
  ['00:00', 0],
  ['', undefined],
])
table('minutesToHhmm', minutesToHhmm, [
  [1500, '23:59'],
  [-5, '00:00'],
  [485, '08:05'],
])
table('slotTimeText', slotTimeText, [
  [{ a: '18:00', b: '19:30' }, '18:00–19:30'],
  [{ a: '18:00', b: '' }, '18:00'],
  [{ b: '19:30' }, ''],
])
table('hourMinuteText', hourMinuteText, [
  [90, '1 h 30'],
  [60, '1 h'],
  [45, '45 min'],
  [0, '0 min'],
])
table('addMonthsToDay', (date: string, months: number) => dayToIso(addMonthsToDay(dayNumber(date), months)), [
  ['2026-01-31', 1, '2026-02-01'],
  ['2026-01-31', -1, '2025-12-01'],
])

test('a date turned into a local `Date` or a day number, and back, is the same again', () => {
  for (const date of ['2026-03-29', '2026-10-25', '1970-01-01']) {
    expect(isoDate(parseIsoDate(date))).toBe(date)
    expect(dayToIso(dayNumber(date))).toBe(date)
  }
  expect(dayLabel(dayNumber('2026-02-02'))).toBe('2 feb 2026')
})

test('the short names of months and weekdays are cut from the long ones', () => {
  expect(MONTH_ABBR.join(' ')).toBe('Ene Feb Mar Abr May Jun Jul Ago Sep Oct Nov Dic')
  expect(DAY_NAMES_SHORT.join(' ')).toBe('LUN MAR MIÉ JUE VIE SÁB DOM')
})
