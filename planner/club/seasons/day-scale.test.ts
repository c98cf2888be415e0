import { expect, test } from 'vitest'
import { dayToIso } from '../../core/time/day-numbers.ts'
import {
  type DayRange,
  lanesOf,
  monthCells,
  movedRange,
  movedSeason,
  type RangePart,
  rangeOf,
  sliderWindow,
  yearCells,
} from './day-scale.ts'

const SEASON = rangeOf('2025-07-01', '2026-06-30')
const days = (first: number, last: number) => ({ first, last })
const dates = ({ first, last }: DayRange) => [first, last].map(dayToIso)

test('the cells of months and years fill the track, and are cut off at its ends', () => {
  const track = rangeOf('2025-12-22', '2026-02-09')
  const shown = (cells: typeof monthCells) =>
    cells(track).map(({ label, left, width }) => `${label} ${Math.round(left)}+${Math.round(width)}`)
  expect(shown(monthCells)).toEqual(['Dic 0+20', 'Ene 20+62', 'Feb 82+18'])
  expect(shown(yearCells)).toEqual(['2025 0+20', '2026 20+80'])
})

test.each([
  ['share a day', [days(1, 5), days(5, 9)], [0, 1]],
  ['follow each other', [days(1, 5), days(6, 9)], [0, 0]],
  ['are listed out of order', [days(8, 20), days(3, 6), days(1, 9)], [1, 1, 0]],
])('lanes of ranges that %s', (_, ranges, lanes) => {
  expect(lanesOf(ranges)).toEqual(lanes)
})

test.each<[RangePart, number, DayRange]>([
  ['start', 3, days(13, 20)],
  ['start', 50, days(20, 20)],
  ['start', -50, days(0, 20)],
  ['end', -50, days(10, 10)],
  ['end', 50, days(10, 30)],
  ['body', -3, days(7, 17)],
  ['body', 50, days(20, 30)],
  ['body', -50, days(0, 10)],
])('the %s of days 10 to 20 moved by %i', (part, by, moved) => {
  expect(movedRange(days(10, 20), part, by, days(0, 30))).toEqual(moved)
})

test("the slider's window lies around the season, grows with it and never shrinks", () => {
  const shown = sliderWindow(SEASON)
  expect(dates(shown)).toEqual(['2025-05-01', '2026-08-31'])
  expect(sliderWindow(rangeOf('2025-05-01', '2025-10-01'), shown)).toBe(shown)
  expect(dates(sliderWindow(rangeOf('2025-10-01', '2026-09-01'), shown))).toEqual([
    '2025-05-01',
    '2026-11-30',
  ])
})

test('a season stays at least a week long, and within the window', () => {
  const track = sliderWindow(SEASON)
  expect(dates(movedSeason(SEASON, 'start', 999, track))).toEqual(['2026-06-23', '2026-06-30'])
  expect(dates(movedSeason(SEASON, 'end', -999, track))).toEqual(['2025-07-01', '2025-07-08'])
  expect(dates(movedSeason(SEASON, 'end', 999, track))).toEqual(['2025-07-01', '2026-08-31'])
})
