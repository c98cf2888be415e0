import { expect, test } from 'vitest'
import { getCalendarStore, patchCalendarStore } from '../core/calendar-store.ts'
import { shownClub } from '../core/club-services.ts'
import { jumpCalendar, longDateLabel } from './calendar-search-data.ts'
import { normaliseHeaderPrefs } from './session-header-fields.ts'
import { categoriesLabel, clubFieldNames, minutesText } from './session-texts.ts'

test.each([
  [0, '0 min'],
  [45, '45 min'],
  [60, '60 min (1 h)'],
  [61, '61 min (1 h 1 min)'],
  [95, '95 min (1 h 35 min)'],
])('%i minutes', (minutes, text) => expect(minutesText(minutes)).toBe(text))

test.each([
  [[], 'Categorías'],
  [['Bajo palos › Blocaje'], 'Bajo palos'],
  [['Bajo palos › Blocaje', 'Bajo palos › Caídas', 'Juego aéreo'], 'Bajo palos +1'],
])('the categories %j', (categories, label) => expect(categoriesLabel(categories)).toBe(label))

test.each([
  [undefined, []],
  ['x', []],
  [{ team: 'no' }, []],
  [{ date: false, team: 'no', other: false }, ['date']],
])('the header %j leaves out %j', (stored, off) => {
  const fields = Object.entries(normaliseHeaderPrefs(stored))
  expect(fields).toHaveLength(7)
  expect(fields.filter(([, on]) => !on).map(([key]) => key)).toEqual(off)
})

test('a field named like the stadium is offered once, in its place among the fields', () => {
  const field = (n: string) => ({ n, s: '', m: '', gk: false })
  shownClub.setState({ info: { cp: [field('Campo 2'), field(' Robledal '), field('')], en: 'Robledal' } })
  expect(clubFieldNames()).toEqual(['Campo 2', 'Robledal'])
})

test('a jump of the calendar marks what it leads to; only another team ends the look at an old season', () => {
  expect(longDateLabel('2026-04-05')).toBe('Domingo 5 abril 2026')
  const season = { team: 'Juvenil A', t: '2024-25' }
  patchCalendarStore({ ct: 'Juvenil A', sv: season, cq: 'jue' })
  jumpCalendar('2026-04-13', 'w', 'Juvenil A')
  expect(getCalendarStore()).toMatchObject({
    cd: '2026-04-13',
    cv: 'w',
    cq: '',
    sv: season,
    hl: { a: '2026-04-13', b: '2026-04-19', m: false },
  })
  jumpCalendar('2026-04-16', 'd', 'Senior', 't1')
  expect(getCalendarStore()).toMatchObject({
    ct: 'Senior',
    sv: undefined,
    hl: { b: '2026-04-16', tid: 't1' },
  })
})
