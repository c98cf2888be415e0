import { expect, test } from 'vitest'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { loadBlockNames } from '../../shell/display/calendar-search-data.ts'
import { dateSuggestions } from './date-search.ts'
import { calendarSuggestions } from './search.ts'
import { CADETE, JUVENIL, MONDAY, THURSDAY, TUESDAY, testCalendar } from './test-calendar.ts'

test.each([
  ['5', ['d Jueves 5 marzo 2026 | Día 5 de marzo', 'w Semana 5 | Desde el 26 enero 2026']],
  ['45', ['w Semana 45 | Desde el 2 noviembre 2026']],
  ['ma', ['d Viernes 1 enero 2027 | Mañana', 'm Marzo 2026 | Ver el mes', 'm Mayo 2026 | Ver el mes']],
  ['sem', ['w Semana 53 | Esta semana', 'w Semana 1 | La semana que viene']],
  ['semana.12', ['w Semana 12 | Desde el 16 marzo 2026']],
  ['29/2/24', ['d Jueves 29 febrero 2024 | ']],
  ['2025-12-08', ['d Lunes 8 diciembre 2025 | ']],
  ['5 de marzo de 2027', ['d Viernes 5 marzo 2027 | ']],
  ['31ju', ['d Viernes 31 julio 2026 | ']],
  ['abr 2030', ['m Abril 2030 | Ver el mes']],
  ...['0', '31/4', '1/2/202', '1/13', 'sem 54', '0001-01-01', 'marzo 9999'].map(
    query => [query, []] as [string, string[]],
  ),
])('"%s" suggests %j', (query, suggested) => {
  const found = dateSuggestions(query, TUESDAY, '2026-12-31')
  expect(found.map(({ view, t, s }) => `${view} ${t} | ${s}`)).toEqual(suggested)
})

function found(query: string): string[] {
  return calendarSuggestions(query).map(({ t, s, m }) =>
    [t, s, ...Object.values(m ?? {})].filter(Boolean).join(' | '),
  )
}

test('teams, days of sessions and named periods are found, in that order', async () => {
  const library = testCalendar()
  library.session('Caídas')
  library.session('Caídas sin día')
  library.session('Saques', '', {}, { b1: { name: 'Rondo y caída' } })
  library.place('Caídas', 'Cadete', THURSDAY, { mes: 'Carga' })
  library.place('Caídas', 'Juvenil', MONDAY, { ts: '18:00' })
  library.place('Saques', '', TUESDAY)
  await library.enter()
  expect(found(' CA ')).toEqual([
    'Cadete | Ver solo este equipo',
    'Caídas | Juvenil | 09/03/2026 | 18:00',
    'Caídas | Cadete | 12/03/2026',
    'Carga | Mesociclo · desde el 12/03/2026',
  ])
  expect(found('liga')).toEqual(['Liga | Mesociclo · desde el 04/03/2026'])
  patchCalendarStore({ ct: 'Cadete' })
  expect(found('liga')).toEqual([])
  expect(found('2025-26')).toEqual(['2025-26 | Temporada · desde el 09/03/2026'])
  await loadBlockNames(library.store)
  expect(found('caida rondo')).toEqual(['Saques | 10/03/2026 | Rondo y caída'])
})

test('a suggestion never leads to a day that hides its session', async () => {
  const library = testCalendar([JUVENIL, CADETE, { id: 'q3', n: 'Infantil', hid: true }])
  library.session('Saques')
  library.place('Saques', 'Infantil', MONDAY)
  library.place('Saques', '', THURSDAY)
  await library.enter()
  patchCalendarStore({ ct: 'Juvenil' })
  expect(found('saques')).toEqual(['Saques | 12/03/2026'])
  calendarSuggestions('saques')[0]!.go()
  expect(getCalendarStore()).toMatchObject({ ct: '*', cd: THURSDAY, cv: 'd', hl: { tid: 'Saques' } })
})
