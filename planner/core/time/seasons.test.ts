import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import {
  type ArchivedSeason,
  findTeamByName,
  mesocyclesAt,
  seasonAndMesocycle,
  seasonAt,
  seasonBounds,
  seasonChoices,
  seasonOf,
  seasonPhaseDates,
} from './seasons.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-10-01') }))
afterEach(() => void vi.useRealTimers())

test.each([
  ['2026-06-30', '2025-26'],
  ['2026-07-01', '2026-27'],
  ['1999-08-01', '1999-00'],
  [undefined, '2026-27'],
])('%s belongs to the season %s', (date, label) => expect(seasonOf(date)).toBe(label))

test('seasons and their phases have fixed dates; a coach can choose from six seasons and the one he already has', () => {
  expect(seasonBounds('2025-26')).toEqual(['2025-07-01', '2026-06-30'])
  expect(seasonPhaseDates('2ª vuelta', 2025)).toEqual(['2026-01-07', '2026-05-31'])
  // No phase has this name, but every object has a property of it.
  expect(seasonPhaseDates('constructor', 2025)).toEqual(['', ''])
  expect(seasonChoices('2026-27')).toEqual('2025-26 2026-27 2027-28 2028-29 2029-30 2030-31'.split(' '))
  expect(seasonChoices('2019-20')).toHaveLength(7)
  expect(seasonChoices('2019-20')[0]).toBe('2019-20')
})

describe('the season and mesocycle of a date', () => {
  const cycle = (n: string, a: string, b: string) => ({ id: n, n, a, b, c: '#000000' })
  const team = {
    n: ' Juvenil A',
    t: '2026-27',
    ta: '',
    tb: '',
    s: [],
    ms: [cycle('Otoño', '2026-09-01', '2026-12-22'), cycle('Octubre', '2026-10-01', '2026-10-31')],
  }
  const archived: ArchivedSeason[] = [
    { t: '2025-26', ta: '2025-07-01', tb: '2026-06-30', s: [], ms: [], cerrada: 1 },
  ]

  test('a mesocycle includes its last day; of two on one date, the one that began later comes first', () => {
    expect(mesocyclesAt(team, '2026-10-31').map(m => m.n)).toEqual(['Octubre', 'Otoño'])
    expect(mesocyclesAt({ ms: [cycle('sin inicio', '', '2026-12-01')] }, '2026-10-31')).toEqual([])
  })

  test('a season without dates is found by its mesocycles; earlier dates are looked up in the archive', () => {
    expect(seasonAt(team, archived, '2026-12-22')).toMatchObject({ t: '2026-27', cur: true })
    expect(seasonAt(team, archived, '2026-01-15')).toMatchObject({ t: '2025-26', cur: false })
    expect(seasonAt(team, archived, '2024-01-15')).toBeUndefined()
  })

  test.each([
    ['juvenil a', '2026-10-15', '', '', { s: '2026-27', m: 'Octubre' }],
    ['Juvenil A', '2026-10-15', '2020-21', 'Mío', { s: '2020-21', m: 'Mío' }],
    ['Juvenil A', '2024-01-15', '', '', { s: '2023-24', m: '' }],
    ['Juvenil A', '', '', '', { s: '2026-27', m: '' }],
    ['Nadie', '2024-01-15', '', '', { s: '2023-24', m: '' }],
  ])(
    'a session of %s on "%s" with season "%s" and mesocycle "%s" is in %j',
    (name, date, season, mesocycle, expected) => {
      expect(seasonAndMesocycle([team], name, date, season, mesocycle, archived)).toEqual(expected)
    },
  )

  test('a team is found whatever the case and the blanks of its name', () => {
    expect(findTeamByName([team], 'JUVENIL A ')).toBe(team)
    expect(findTeamByName([{ n: '' }], ' ')).toBeUndefined()
  })
})
