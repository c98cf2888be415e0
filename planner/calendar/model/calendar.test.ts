import { expect, test } from 'vitest'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { saveWeekGoal } from '../../core/agenda/week-goals.ts'
import { deletePlace } from '../../core/sessions/session-store.ts'
import { TREE } from '../../library/filing/memory-library.ts'
import { calendarSessions, currentCalendar } from './calendar.ts'
import { dayTimeline, isSlot, nextUnpreparedSlot, whenAndWhere } from './days.ts'
import { boundaryMarkers } from './milestones.ts'
import { periodOf } from './periods.ts'
import { categoryColour, categoryCounts, mesocycleProgress, tally } from './tallies.ts'
import { teamSlotsOnDate } from './team-slots.ts'
import { cycledFilter } from './teams-in-view.ts'
import { CADETE, JUVENIL, MONDAY, SATURDAY, THURSDAY, TUESDAY, testCalendar } from './test-calendar.ts'

const HIDDEN = { ...CADETE, hid: true }

/** A day's rows: a slot with its sessions, or a loose session. */
function rowsOf(date: string): string[] {
  return dayTimeline(currentCalendar().day(date)).map(row =>
    isSlot(row) ? `${row.q.n} ${whenAndWhere(row).a} [${row.tr.map(session => session.name)}]` : row.name,
  )
}

test.each([
  ['the chosen team', [JUVENIL, CADETE], 'Cadete', 'Cadete', ['Juvenil', '*']],
  ['all teams, if the chosen one is gone', [JUVENIL, CADETE], 'Infantil', '*', ['Cadete', 'Juvenil']],
  ['the only visible team, whatever is chosen', [JUVENIL, HIDDEN], 'Cadete', 'Juvenil', ['*', '*']],
])('the calendar shows %s; the team arrows go on from that', async (_, teams, ct, filter, neighbours) => {
  await testCalendar(teams).enter()
  patchCalendarStore({ ct })
  expect(currentCalendar().filter).toBe(filter)
  expect([-1, 1].map(steps => cycledFilter(currentCalendar(), steps))).toEqual(neighbours)
})

test.each([
  ['its slot', 'Juvenil', { sj: 0 }, ['Juvenil 10:00 []', 'Juvenil 18:30 [A]']],
  [
    'its slot, at an hour of its own',
    'Juvenil',
    { sj: 0, ts: '09:00' },
    ['Juvenil 09:00 [A]', 'Juvenil 10:00 []'],
  ],
  ['the first slot, when its own is gone', ' juvenil', { sj: 5 }, ['Juvenil 10:00 [A]', 'Juvenil 18:30 []']],
  [
    'no slot if it is outside the timetable',
    'Juvenil',
    { extra: true, ts: '10:00' },
    ['Juvenil 10:00 []', 'A', 'Juvenil 18:30 []'],
  ],
  ['no slot without a team', '', { sj: 0 }, ['Juvenil 10:00 []', 'Juvenil 18:30 []', 'A']],
  ['no slot of another team', 'Cadete', {}, ['Juvenil 10:00 []', 'Juvenil 18:30 []', 'A']],
])('a session takes %s', async (_, team, fields, rows) => {
  const library = testCalendar()
  library.session('A')
  library.place('A', team, MONDAY, fields)
  await library.enter()
  expect(rowsOf(MONDAY)).toEqual(rows)
})

test.each([
  ['shown beside the only visible team', HIDDEN, ['A', 'C']],
  ['hidden while one of several teams is chosen', CADETE, []],
])('sessions without a listed team are %s', async (_, other, loose) => {
  const library = testCalendar([JUVENIL, other])
  for (const [name, team] of Object.entries({ A: 'Alevín', B: 'Cadete', C: '' })) {
    library.session(name)
    library.place(name, team, MONDAY)
  }
  await library.enter()
  patchCalendarStore({ ct: 'Juvenil' })
  expect(rowsOf(MONDAY)).toEqual(['Juvenil 10:00 []', 'Juvenil 18:30 []', ...loose])
})

test("a slot with two sessions shows the timetable's hour, not theirs", async () => {
  const library = testCalendar()
  for (const [name, ts] of [
    ['A', '09:00'],
    ['B', '20:00'],
  ] as const) {
    library.session(name)
    library.place(name, 'Juvenil', MONDAY, { sj: 0, ts })
  }
  await library.enter()
  expect(rowsOf(MONDAY)).toEqual(['Juvenil 10:00 []', 'Juvenil 18:30 [A,B]'])
})

test.each([
  ['one session, with hours of its own', [{ ts: '09:00', te: '10:45', fc: 'Playa' }], 105, ['Playa']],
  ['one session, with a start of its own', [{ ts: '09:00' }], 90, ['Campo 2']],
  [
    'two sessions, each with a field of its own',
    [
      { ts: '09:00', te: '10:45', fc: 'Playa' },
      { ts: '20:00', fc: 'Gimnasio' },
    ],
    90,
    ['Campo 2', 'Playa', 'Gimnasio'],
  ],
])('the summary counts the minutes and practice fields shown for %s', async (_, places, minutes, fields) => {
  const library = testCalendar([{ ...JUVENIL, s: JUVENIL.s.slice(0, 1) }])
  for (const [i, place] of places.entries()) {
    library.session(`S${i}`)
    library.place(`S${i}`, 'Juvenil', MONDAY, { sj: 0, ...place })
  }
  await library.enter()
  expect(tally(currentCalendar(), periodOf('d', MONDAY), MONDAY)).toMatchObject({ slots: 1, minutes, fields })
})

test('placements of hidden teams, of trashed or missing sessions, or without a valid date never show', async () => {
  const library = testCalendar([JUVENIL, HIDDEN])
  library.session('A')
  library.session('Trashed', '', { delAt: Date.now() })
  for (const tid of ['A', 'Trashed', 'Missing']) library.place(tid, 'Juvenil', MONDAY)
  library.place('A', 'Cadete', MONDAY)
  library.place('A', 'Juvenil', 'ayer')
  await library.enter()
  expect(calendarSessions().map(session => session.id)).toEqual([`A Juvenil ${MONDAY}`])
})

test("an archived season shows only while its team is chosen, with the team's present days off", async () => {
  const library = testCalendar([{ ...JUVENIL, off: ['2025-03-11', MONDAY] }, CADETE])
  library.write('opts/temporadas', { eq: { Juvenil: [{ t: '2024-25', s: [{ d: [1], a: '16:00' }] }] } })
  await library.enter()
  patchCalendarStore({ sv: { team: 'Juvenil', t: '2024-25' } })
  expect(currentCalendar().archived).toBeUndefined()

  patchCalendarStore({ ct: 'Juvenil' })
  expect(['2025-03-04', '2025-03-11', THURSDAY].map(rowsOf)).toEqual([['Juvenil 16:00 []'], [], []])
  // The editor offers the slots of past seasons, too, even on a day off, and in the same order as the calendar.
  expect(teamSlotsOnDate(' JUVENIL', '2025-03-11').map(slot => slot.t)).toEqual(['16:00'])
  expect(teamSlotsOnDate('Juvenil', MONDAY).map(slot => slot.j)).toEqual([1, 0])
})

test('a day is worked out again only when what it shows has changed', async () => {
  const library = testCalendar()
  library.session('A')
  library.place('A', 'Juvenil', THURSDAY)
  await library.enter()
  const day = currentCalendar().day(THURSDAY)
  patchCalendarStore({ cd: '2026-04-01', cq: 'a', cv: 'm' })
  await saveWeekGoal(library.store, TREE, 'note', 'Petos')
  expect(currentCalendar().day(THURSDAY)).toBe(day)

  await deletePlace(library.store, TREE, `A Juvenil ${THURSDAY}`)
  expect(rowsOf(THURSDAY)).toEqual(['Cadete  []', 'Juvenil 18:30 []'])
})

test.each([
  [MONDAY, '10:00', `${MONDAY} 10:00`],
  [MONDAY, '10:01', `${MONDAY} 18:30`],
  [TUESDAY, '23:00', `${TUESDAY} `],
  ['2026-06-30', '00:00', '2026-06-30 '],
  ['2026-07-01', '00:00', undefined],
])('on %s at %s, the next slot without a session is %s', async (today, time, found) => {
  await testCalendar().enter()
  const slot = nextUnpreparedSlot(
    currentCalendar().day,
    today,
    Number(time.slice(0, 2)) * 60 + Number(time.slice(3)),
  )
  expect(slot && `${slot.iso} ${slot.x.a}`).toBe(found)
})

test('loose sessions add exercises and categories to a week, but no slots or minutes', async () => {
  // Coaches may type any name, even one that every object has as a property.
  const library = testCalendar([JUVENIL, { ...CADETE, n: 'constructor' }])
  library.session('A', '', { count: 6, cats: ['constructor', 'Técnica'] })
  library.session('B', '', { count: 3, cats: ['constructor'] })
  library.place('A', 'Juvenil', THURSDAY)
  library.place('B', 'Juvenil', SATURDAY)
  library.place('B', 'Juvenil', '2026-03-16')
  await library.enter()
  const week = tally(currentCalendar(), periodOf('w', TUESDAY), TUESDAY)
  expect(week).toMatchObject({
    slots: 5,
    prepared: 1,
    minutes: 240,
    exercises: 9,
    fields: ['Campo 1', 'Campo 2'],
  })
  expect(week.toPrepare.map(slot => slot.iso)).toEqual([TUESDAY, THURSDAY])
  expect(week.teams.map(({ team, slots, prepared }) => [team.n, slots, prepared])).toEqual([
    ['Juvenil', 3, 1],
    ['constructor', 2, 0],
  ])
  expect(categoryCounts(week.sessions).get('constructor')).toBe(2)
  expect(categoryColour('abc').toUpperCase()).toBe('#6B8E4E')
})

test.each([
  ['2026-03-03', 'Empieza el 4 mar', 0],
  ['2026-03-11', 'Semana 2 de 5 · 24 %', 24],
  ['2026-04-05', 'Semana 5 de 5 · 100 %', 100],
  ['2026-04-06', 'Terminado', 100],
])('on %s a mesocycle reads "%s"', async (today, timeText, timePercent) => {
  const library = testCalendar()
  library.session('A')
  library.place('A', 'Juvenil', THURSDAY)
  await library.enter()
  const calendar = currentCalendar()
  const team = calendar.teams[0]!
  const progress = mesocycleProgress(calendar, { team, mesocycle: team.ms[0]! }, today)
  expect(progress).toEqual({ timeText, timePercent, slots: 13, prepared: 1 })
})

test("markers of the same day are in order: a mesocycle's start, its end, the season's end", async () => {
  const last = { id: 'm1', n: 'Final', a: '2026-06-30', b: '2026-06-30' }
  await testCalendar([{ ...JUVENIL, ms: [last] }]).enter()
  const markers = boundaryMarkers(currentCalendar().shown, periodOf('m', last.a))
  expect(markers.map(marker => marker.t)).toEqual(['Inicio Final', 'Fin Final', 'Fin de temporada'])
})
