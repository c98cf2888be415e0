import { expect, test } from 'vitest'
import { groupByDate } from './date-groups.ts'

/** `count` rows from 1 January 2025 on, one every `every` days, the last first. */
function days(count: number, every: number) {
  const date = (i: number) => new Date(Date.UTC(2025, 0, 1 + i * every)).toISOString().slice(0, 10)
  return Array.from({ length: count }, (_, i) => ({ date: date(i) })).reverse()
}

// "2025: 25 (3) *" is a group of 25 rows in 3 months; the star marks the one with the current date.
test.each([
  ['8 rows over two years', days(8, 60), []],
  ['9 in one year', days(9, 10), ['Enero 2025: 4', 'Febrero 2025: 2', 'Marzo 2025: 3 *']],
  ['9 over two years', days(9, 46), ['2025: 8 (8) *', '2026: 1 (1)']],
  ['25 in one year', days(25, 1), ['2025: 25 (1) *']],
])('the groups depend on how many rows and years there are: %s', (_, list, expected) => {
  const { rows, groups } = groupByDate(list, '2025-03-15')
  expect(rows).toEqual(list.toReversed())
  const outline = groups.map(({ title, rows, months, current }) => {
    return `${title}: ${rows.length}${months.length ? ` (${months.length})` : ''}${current ? ' *' : ''}`
  })
  expect(outline).toEqual(expected)
})
