import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Mesocycle, Season, TimetableSlot } from '../../core/time/seasons.ts'
import {
  deleteMesocycle,
  nextSeasonContent,
  nextSeasonLabel,
  ownSlotsFromSeason,
  seasonSlotsOn,
  seasonToday,
  setSlotTime,
  slotsOnDate,
  takeSeasonSlots,
  validateTeam,
} from './season-rules.ts'

/** A slot named by its field. */
function slot(c: string, m: string[] = [], a = '18:00', b = '19:30'): TimetableSlot {
  return { d: [0], a, b, c, m }
}

function cycle(id: string, a: string, b: string, gen?: true): Mesocycle {
  return { id, n: id, a, b, c: '#f8c9a8', ...(gen && { gen }) }
}

function team(part: Partial<Season> = {}) {
  return { n: 'Juvenil', t: '2024-25', ta: '2024-07-01', tb: '2025-06-30', s: [], ms: [], ...part }
}

const fields = (slots: readonly TimetableSlot[]) =>
  slots.map(({ c, m }) => c + m.map(id => `/${id}`).join('')).join(' ')

describe('which slots apply', () => {
  const planned = {
    ...team({
      s: [slot('todo'), slot('otoño', ['otoño']), slot('ambos', ['otoño', 'puente'])],
      ms: [
        cycle('otoño', '2024-09-01', '2024-10-31'),
        cycle('puente', '2024-10-28', '2024-11-03', true),
        cycle('vacío', '2025-02-01', '2025-02-28'),
      ],
    }),
    off: ['2024-12-25'],
  }

  test.each([
    ['outside every mesocycle', '2024-12-01', 'todo'],
    ['in a mesocycle with its own slots', '2024-09-10', 'otoño/otoño ambos/otoño/puente'],
    ['in two mesocycles, one with the general slots', '2024-10-29', 'todo otoño/otoño ambos/otoño/puente'],
    ['in a mesocycle without slots', '2025-02-10', ''],
    ['on a day off', '2024-12-25', ''],
    ['before the season', '2024-06-30', ''],
    ['after the season', '2025-07-01', ''],
  ])('%s', (_, date, expected) => expect(fields(slotsOnDate(planned, date))).toBe(expected))

  test('each slot has its index in the team; only `slotsOnDate` leaves out days off', () => {
    expect(slotsOnDate(planned, '2024-09-10').map(({ _j }) => _j)).toEqual([1, 2])
    expect(fields(seasonSlotsOn(planned, '2024-12-25'))).toBe('todo')
    expect(fields(seasonSlotsOn({ ...planned, ta: '', tb: '', ms: [] }, '1999-01-01'))).toBe('todo')
    expect(slotsOnDate(undefined, '2024-12-01')).toEqual([])
  })

  describe('today', () => {
    beforeEach(() => void vi.useFakeTimers({ now: new Date('2025-03-10T23:30') }))
    afterEach(() => void vi.useRealTimers())

    test('is the nearest day of the season', () => {
      expect(seasonToday(team())).toBe('2025-03-10')
      expect(seasonToday(team({ tb: '2025-01-31' }))).toBe('2025-01-31')
      expect(seasonToday(team({ ta: '2025-04-01' }))).toBe('2025-04-01')
    })
  })
})

test.each([
  [{}, ''],
  [{ n: ' ' }, 'Escribe el nombre del equipo.'],
  [{ ta: '' }, 'Indica el inicio y el final de la temporada.'],
  [{ tb: '2024-06-30' }, 'El final de la temporada debe ser posterior al inicio.'],
  [{ tb: '2024-07-01' }, ''],
  [{ s: [slot('x', [], '18:00', '18:00')] }, 'La hora de fin debe ser posterior a la de inicio.'],
  [{ s: [slot('x', [], '18:00', '')] }, ''],
  [{ ms: [cycle('x', '', '2024-09-01')] }, 'Completa el nombre y las fechas de cada mesociclo.'],
  [
    { ms: [cycle('x', '2024-09-02', '2024-09-01')] },
    'En un mesociclo, la fecha final debe ser posterior a la inicial.',
  ],
  [
    { ms: [cycle('Pretemporada', '2024-06-30', '2024-09-01')] },
    'El mesociclo «Pretemporada» queda fuera de la temporada (01/07–30/06). Ajusta sus fechas.',
  ],
])('a team with %j: "%s"', (part, message) => expect(validateTeam({ ...team(), ...part })).toBe(message))

describe('the next season', () => {
  const old = team({
    s: [slot('todo'), slot('julio', ['julio', 'fin']), slot('fin', ['fin'])],
    ms: [
      cycle('julio', '2024-07-01', '2024-09-02'),
      cycle('curso', '2024-09-02', '2025-06-30', true),
      cycle('fin', '2025-06-30', '2025-06-30'),
    ],
  })

  test('has the next label', () => {
    expect(['2024-25', '2098-99', '2099-00'].map(nextSeasonLabel)).toEqual(['2025-26', '2099-00', '2100-01'])
  })

  test('moves mesocycles to the same weekdays, within its bounds', () => {
    const next = nextSeasonContent(old, '2025-26', 'all')
    expect(next).toMatchObject({ t: '2025-26', ta: '2025-07-01', tb: '2026-06-30' })
    expect(next.ms.map(({ n, a, b }) => `${n} ${a} ${b}`)).toEqual([
      'julio 2025-07-01 2025-09-01',
      'curso 2025-09-01 2026-06-29',
      'fin 2026-06-29 2026-06-29',
    ])
    const [julio, , fin] = next.ms.map(({ id }) => id)
    expect(fields(next.s)).toBe(`todo julio/${julio}/${fin} fin/${fin}`)
    expect(new Set(next.ms.map(({ id }) => id)).size).toBe(3)
  })

  test('can take over the general timetable alone, or nothing', () => {
    const days = nextSeasonContent(old, '2025-26', 'days')
    expect([fields(days.s), days.ms]).toEqual(['todo', []])
    expect(nextSeasonContent(old, '2025-26', 'blank')).toMatchObject({ s: [], ms: [] })
  })
})

test.each([
  ['a', '23:00', '23:00', '23:59'],
  ['a', '17:00', '17:00', '18:30'],
  ['a', '', '', '19:30'],
  ['b', '20:00', '18:00', '20:00'],
] as const)('setting %s of a slot to "%s" makes it "%s" to "%s"', (which, time, a, b) => {
  const edited = slot('x')
  const draft = { ...team(), err: 'Elige antes la hora de inicio.' }
  setSlotTime(draft, edited, which, time)
  expect(edited).toMatchObject({ a, b })
  expect(draft.err).toBeUndefined()
})

describe('a mesocycle’s own slots', () => {
  test('begin as copies of the general ones, and are deleted when it uses those again', () => {
    const cycles = [cycle('a', '2024-09-01', '2024-09-30', true), cycle('b', '2024-10-01', '2024-10-31')]
    const draft = team({ s: [slot('todo'), slot('ambos', ['a', 'b'])], ms: cycles })
    const copies = ownSlotsFromSeason(draft, cycles[0]!)
    expect(fields(draft.s)).toBe('todo ambos/a/b todo/a')
    expect(copies?.get(draft.s[0]!)).toBe(draft.s[2])
    expect(cycles[0]).not.toHaveProperty('gen')

    takeSeasonSlots(draft, cycles[0]!)
    expect(fields(draft.s)).toBe('todo ambos/b')
    expect(cycles[0]!.gen).toBe(true)

    deleteMesocycle(draft, cycles[1]!)
    expect([fields(draft.s), draft.ms.length]).toEqual(['todo', 1])
  })

  test('are refused if the team would then have too many slots', () => {
    const own = cycle('a', '2024-09-01', '2024-09-30', true)
    // With as many copies, these are more than the 60 slots that a team may have.
    const draft = team({ s: Array.from({ length: 31 }, () => slot('x')), ms: [own] })
    expect(ownSlotsFromSeason(draft, own)).toBeUndefined()
    expect([draft.s.length, own.gen]).toEqual([31, true])
  })
})
