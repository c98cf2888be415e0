import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import {
  freeMesocycleName,
  normalizeClubTeamList,
  normalizeKit,
  normalizeKits,
  normalizeOwnTeamList,
  normalizeStaff,
  normalizeTeam,
  normalizeTeamSeason,
} from './team-model.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-10-01') }))
afterEach(() => void vi.useRealTimers())

const CYCLE = { id: 'o', n: 'Otoño', a: '2026-09-01', b: '2026-10-31', c: '#ABCDEF' }

test.each([
  ['a colour number stored as text', { k: '3' }, 9, { k: 3 }],
  ['a colour number with decimals', { k: 2.9 }, 9, { k: 2 }],
  ['an unknown colour number', { k: 8 }, 9, { k: 1 }],
  ['an empty colour number', { k: '' }, 9, { k: 1 }],
  ['a word after the number of goalkeepers', { p: '2 porteros' }, 0, { p: '2' }],
  ['an unknown format', { m: 'Rugby' }, 0, { m: '' }],
  ['a long name', { n: ` ${'a'.repeat(50)}` }, 0, { n: 'a'.repeat(40) }],
  ['a name whose 40th character is a blank', { n: `${'a'.repeat(39)} b` }, 0, { n: 'a'.repeat(39) }],
  ['a name cut in the middle of an emoji', { n: `${'a'.repeat(39)}🧤` }, 0, { n: 'a'.repeat(39) }],
  [
    'a season written as 2024-2025',
    { t: '2024-2025' },
    0,
    { t: '2026-27', ta: '2026-07-01', tb: '2027-06-30' },
  ],
  [
    'an end before the beginning',
    { t: '2024-25', ta: '2024-08-01', tb: '2024-07-31' },
    0,
    { ta: '2024-08-01', tb: '2025-06-30' },
  ],
  [
    'days off, twice and out of order',
    { off: ['2026-12-25', 'x', '2026-12-06', '2026-12-25'] },
    0,
    { off: ['2026-12-06', '2026-12-25'] },
  ],
])('a stored team with %s is read as a valid one', (_, raw, position, expected) => {
  expect(normalizeTeam(raw, position)).toMatchObject(expected)
})

describe('a season', () => {
  test('keeps only slots with weekdays, and in them only mesocycles that exist', () => {
    const season = normalizeTeamSeason({
      s: [{ d: [6, 6, '2', 9, 1.5], a: '18:00', b: '7', m: ['o', 'x', 'o'] }, { d: ['x'] }],
      ms: [CYCLE],
    })
    expect(season.s).toEqual([{ d: [2, 6], a: '18:00', b: '', c: '', m: ['o'] }])
    expect(season.ms).toEqual([{ ...CYCLE, c: '#abcdef' }])
  })

  test('reads at most eight mesocycles, drops unfinished ones and sorts the rest', () => {
    const ms = [
      ...[{ ...CYCLE, n: '' }, CYCLE, { ...CYCLE, b: '2026-08-31' }, { ...CYCLE, id: '', a: '2026-07-05' }],
      ...[{}, {}, {}, {}, CYCLE],
    ]
    expect(normalizeTeamSeason({ ms }).ms.map(cycle => cycle.id)).toEqual(['m3', 'o'])
  })

  test('keeps two stored mesocycles with the same name, but gives a new one a number', () => {
    const { ms } = normalizeTeamSeason({ ms: [CYCLE, { ...CYCLE, id: 'p' }] })
    const names = [...ms, { id: 'p', n: `${CYCLE.n} (2)` }, { id: '', n: CYCLE.n.toUpperCase() }]
    expect(names.map(cycle => freeMesocycleName(ms, cycle))).toEqual([
      ...[CYCLE.n, CYCLE.n, `${CYCLE.n} (2)`],
      `${CYCLE.n.toUpperCase()} (2)`,
    ])
  })

  test('takes over slots that earlier versions kept in a mesocycle, unless the mesocycle is dropped', () => {
    const slot = { d: [0] }
    const ms = [
      { ...CYCLE, s: [slot, slot] },
      { n: '', s: [slot] },
    ]
    expect(normalizeTeamSeason({ s: [slot], ms }).s.map(({ m }) => m)).toEqual([[], ['o'], ['o']])
  })
})

describe("a profile's list", () => {
  test('an entry without a club team is a group; a second one with the same name or id is dropped', () => {
    const list = normalizeOwnTeamList({
      eq: [
        { id: '1', n: 'Juvenil', of: 'e1', nm: 1 },
        { id: '2', n: 'Cadete', nm: 1 },
        { id: '3', n: ' juvenil', of: 'e2' },
      ],
      gr: [{ id: '1', n: 'Otro' }, { n: ' ' }, { n: 'Nuevo', of: 'e3', hid: true }],
      ap: ['e1', '', 'e1'],
    })
    expect(list.eq.map(team => team.n)).toEqual(['Juvenil'])
    expect(list.gr.map(team => team.n)).toEqual(['Cadete', 'Nuevo'])
    expect(list.gr[0]).not.toHaveProperty('nm')
    expect(list.gr[1]).toMatchObject({ hid: true, id: expect.stringMatching(/^q.{13}$/) })
    expect(list.gr[1]).not.toHaveProperty('of')
    expect(list.ap).toEqual(['e1'])
  })

  test('more than eight groups are read, as club teams that became groups must not be lost', () => {
    const gr = Array.from({ length: 12 }, (_, i) => ({ id: `${i}`, n: `Grupo ${i}` }))
    expect(normalizeOwnTeamList({ gr }).gr).toHaveLength(12)
  })
})

test("the club's list drops teams without a name, and a second one with the same id", () => {
  const eq = [{ id: 'a', n: 'A' }, { id: 'a', n: 'B' }, { id: 'c' }, { id: 'd', n: 'D', m: 'Fútbol 7' }]
  expect(normalizeClubTeamList({ t: 5, eq, igual: { kits: 1 } })).toEqual({
    v: 1,
    t: 5,
    eq: [
      { id: 'a', n: 'A', m: '', k: 0 },
      { id: 'd', n: 'D', m: 'Fútbol 7', k: 3 },
    ],
    igual: { kits: true, ct: false },
  })
})

test('a kit has colours in lower case, and keeps a photo only if it is small and no link', () => {
  const photo = `data:image/jpeg;base64,${'A'.repeat(100)}`
  expect(normalizeKit({ n: ' Verde ', c1: '#00FF00', p: 'x', so: 'red', img: photo })).toEqual({
    ...{ n: 'Verde', c1: '#00ff00', p: '', c2: '#ffffff', sh: '#1d1d1f', so: '#1d1d1f', img: photo },
  })
  expect(normalizeKit({ img: 'https://example.com/a.png' }, '#ABCDEF')).toMatchObject({ c1: '#abcdef' })
  expect(normalizeKit({ img: photo + 'A'.repeat(70_000) })).not.toHaveProperty('img')
  expect(normalizeKits([1, 2, 3, 4, 5])).toHaveLength(4)
})

test('at most ten members of the staff are read, and those without a name are dropped', () => {
  const staff = [{ n: ' Ana ', r: 'Delegada', x: 1 }, { r: 'Otro' }, ...Array(9).fill({ n: 'Luis' })]
  expect(normalizeStaff(staff)).toHaveLength(9)
  expect(normalizeStaff(staff)[0]).toEqual({ n: 'Ana', r: 'Delegada', t: '', e: '' })
})
