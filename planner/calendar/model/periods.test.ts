import { expect, test } from 'vitest'
import { normalizeTeam } from '../../core/teams/team-model.ts'
import { shortMarkName } from './milestones.ts'
import { periodTitle } from './period-title.ts'
import { datesOf, periodOf, weekInfo, weekTitle, wholeWeeks } from './periods.ts'
import { JUVENIL } from './test-calendar.ts'

const team = { ...normalizeTeam(JUVENIL, 0), id: 'q1' }

test.each([
  ['2027-02-15', '2027-02-01', 4],
  ['2026-03-31', '2026-02-23', 6],
  ['2025-12-01', '2025-12-01', 5],
])("the month's grid of %s begins on %s and has %i weeks", (date, first, weeks) => {
  const dates = datesOf(wholeWeeks(periodOf('m', date)))
  expect([dates[0], dates.length / 7]).toEqual([first, weeks])
})

test.each([
  ['2026-02-23', 'Semana 9 del año'],
  ['2026-03-02', 'Semana 10 del año · semana 1 de Liga'],
  // Summer time began the day before: the mesocycle has had a day of 23 hours.
  ['2026-03-30', 'Semana 14 del año · semana 5 de Liga'],
])('the week of %s is "%s"', (monday, title) => {
  expect(weekTitle(weekInfo(team, monday))).toBe(title)
})

test.each([
  ['d', '2026-03-11', team, 'Mié 11 mar', 'Marzo 2026 · Semana 11 · Liga · semana 2'],
  ['d', '2026-03-03', team, 'Mar 3 mar', 'Marzo 2026 · Semana 10'],
  ['d', '2026-03-11', undefined, 'Mié 11 mar', 'Marzo 2026 · Semana 11'],
  ['w', '2026-03-11', team, 'Semana 11', '9 – 15 mar 2026'],
  ['w', '2025-12-31', undefined, 'Semana 1', '29 dic – 4 ene 2026 · Todos los equipos'],
  ['m', '2027-01-20', team, 'Enero', 'Enero 2027 · Semanas 53 – 4'],
] as const)('the title of view %s on %s', (view, date, selected, ...texts) => {
  const { title, subtitle } = periodTitle(view, date, selected)
  expect([title.join(''), subtitle]).toEqual(texts)
})

test('a name of more than six letters is shortened to fit into a calendar cell', () => {
  expect(['Pretemporada', ' Verano '].map(shortMarkName)).toEqual(['Pret.', 'Verano'])
})
