import { beforeEach, describe, expect, test } from 'vitest'
import { allTeams } from '../../core/teams/team-store.ts'
import { addDays } from '../../core/time/dates.ts'
import { clubEditing, openClubDraft, updateDraftInfo } from './club-draft.ts'
import { cycle, sampleTeam, slot } from './sample-team.ts'
import {
  activateSeasonFromCalendar,
  type BoundaryMoveTarget,
  createMesocycleOnCalendar,
  deleteMesocycleOnCalendar,
  planBoundaryMove,
  renameMesocycleOnCalendar,
  toggleDayOff,
} from './team-edits.ts'
import { openTestClub } from './test-club.ts'

const JUVENIL = sampleTeam({
  ms: [cycle('A'), cycle('B', '2026-01-07', '2026-05-31')],
  s: [slot([0]), slot([1], '18:00', 'B'), slot([2], '18:00', 'A', 'B')],
})
const HIDDEN = sampleTeam({ id: 'q2', n: 'Cadete', hid: true })

let club: Awaited<ReturnType<typeof openTestClub>>
const stored = async () => (await club.storedTeams())[0]!

beforeEach(async () => {
  club = await openTestClub([JUVENIL, HIDDEN], { Juvenil: [{ t: '2024-25', s: [slot([5])] }] })
})

const move = (k: BoundaryMoveTarget['k'], w: BoundaryMoveTarget['w'], date: string, id = 'A') =>
  planBoundaryMove({ team: 'Juvenil', k, w, id }, date)

describe('moving a boundary', () => {
  test.each<[...Parameters<typeof move>, string]>([
    ['t', 'a', '2026-06-30', 'A', ''],
    ['t', 'a', '2026-07-01', 'A', 'El final de la temporada debe ser posterior al inicio.'],
    ['ms', 'a', '2025-12-22', 'A', ''],
    ['ms', 'a', '2025-12-23', 'A', 'El inicio no puede ser posterior al final del mesociclo.'],
    ['ms', 'b', '2025-08-31', 'A', 'El final no puede ser anterior al inicio del mesociclo.'],
    ['ms', 'b', '2026-07-01', 'A', 'Esa fecha queda fuera de la temporada (01/07 – 30/06).'],
    ['ms', 'b', '2026-01-01', 'Z', 'No se encontró el mesociclo.'],
  ])('season or mesocycle "%s", start or end "%s", to %s, id "%s": "%s"', async (k, w, date, id, er) => {
    const before = allTeams()
    const plan = move(k, w, date, id)
    expect(plan.er).toBe(er)
    expect(allTeams()).toBe(before)
    expect(await plan.run()).toBe(er)
    expect(allTeams() === before).toBe(!!er)
  })

  test('shortens and deletes mesocycles, and keeps what changed in the team before the user agreed', async () => {
    const plan = move('t', 'b', '2025-11-30')
    expect(plan).toMatchObject({ short: ['A'], del: ['B'] })
    await toggleDayOff('Juvenil', '2025-10-13')
    await plan.run()
    expect(await stored()).toMatchObject({
      tb: '2025-11-30',
      ms: [{ n: 'A', b: '2025-11-30' }],
      s: [{ m: [] }, { d: [2], m: ['A'] }],
      off: ['2025-10-13'],
    })
  })
})

describe('mesocycles', () => {
  test.each([
    ['Juvenil', '2026-06-01', '2026-06-30', ' ', 'Escribe el nombre del mesociclo.'],
    ['Juvenil', '2026-06-02', '2026-06-01', 'C', 'El final no puede ser anterior al inicio del mesociclo.'],
    ['Juvenil', '2026-06-01', '2026-07-01', 'C', 'Esas fechas quedan fuera de la temporada (01/07 – 30/06).'],
    ['juvenil', '2026-06-01', '2026-06-30', 'C', 'No se encontró el equipo.'],
  ])('%s from %s to %s as «%s»: %s', async (team, a, b, name, message) => {
    expect(await createMesocycleOnCalendar(team, a, b, name, '')).toBe(message)
    expect((await stored()).ms).toHaveLength(2)
  })

  test('are created up to the limit, renamed and deleted', async () => {
    const create = (name: string) =>
      createMesocycleOnCalendar('Juvenil', '2026-06-01', '2026-06-01', name, '#AbCdEf')
    for (const name of 'CDEFGH') expect(await create(` ${name} `)).toBe('')
    expect(await create('I')).toBe('Un equipo puede tener hasta 8 mesociclos.')
    expect(await renameMesocycleOnCalendar('Juvenil', 'A', 'x'.repeat(40), '#abc')).toBe('')
    expect(await deleteMesocycleOnCalendar('Juvenil', 'B')).toBe('')

    const { ms, s } = await stored()
    expect(ms.slice(0, 2)).toMatchObject([
      { n: 'x'.repeat(30), c: expect.stringMatching(/#bfd9f2/i) },
      { n: 'C', c: expect.stringMatching(/#abcdef/i), gen: true },
    ])
    expect(s.map(({ m }) => m)).toEqual([[], ['A']])
  })
})

test('days off stay sorted, and at their limit can only be removed', async () => {
  const off = Array.from({ length: 400 }, (_, i) => addDays('2025-07-02', i))
  club = await openTestClub([sampleTeam({ off })])
  expect(await toggleDayOff('Juvenil', '2025-07-01')).toBe('Hay demasiados días libres marcados.')
  expect(await toggleDayOff('Juvenil', '2025-07-02')).toBe('')
  expect(await toggleDayOff('Juvenil', '2025-07-01')).toBe('')
  expect((await stored()).off).toEqual(['2025-07-01', ...off.slice(1)])
})

test('an edit keeps hidden teams, and leaves alone the draft of a page that opened meanwhile', async () => {
  const saving = toggleDayOff('Juvenil', '2025-10-13')
  openClubDraft()
  updateDraftInfo(info => Object.assign(info, { sg: 'CDN' }))
  expect(await saving).toBe('')
  expect(clubEditing()?.draft.info.sg).toBe('CDN')
  expect(await club.storedTeams()).toMatchObject([{ off: ['2025-10-13'] }, { n: 'Cadete', hid: true }])
})

test('an edit that cannot be stored says so, and is taken back', async () => {
  club.breakDown('equipos')
  expect(await toggleDayOff('Juvenil', '2025-10-13')).not.toBe('')
  expect(allTeams()[0]!.off).toBeUndefined()
})

test('an archived season changes places with the current one, or neither moves', async () => {
  expect(await activateSeasonFromCalendar('Juvenil', '2023-24')).toBe('No se encontró esa temporada.')
  const mend = club.breakDown('equipos')
  expect(await activateSeasonFromCalendar('Juvenil', '2024-25')).not.toBe('')
  expect(await club.storedSeasons()).toEqual(['Juvenil 2024-25'])

  mend()
  expect(await activateSeasonFromCalendar('Juvenil', '2024-25')).toBe('')
  expect(await stored()).toMatchObject({ t: '2024-25', ta: '2024-07-01', s: [{ d: [5] }], ms: [] })
  expect(await club.storedSeasons()).toEqual(['Juvenil 2025-26'])
})
