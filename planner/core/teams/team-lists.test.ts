import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { splitLegacyClub } from './legacy-club.ts'
import {
  addClubTeamEntry,
  addGroup,
  applyTeamEdits,
  editClubTeamEntry,
  editTeam,
  effectiveKitsAndStaff,
  mergedTeamLists,
  mergedTeams,
  type ReconcileInput,
  reconcileCoachedTeams,
  sameTeams,
  turnIntoGroup,
  unhiddenTeams,
  uniqueTeamName,
} from './team-lists.ts'
import {
  type ClubTeamList,
  type KitsAndStaff,
  MAX_CLUB_TEAMS,
  normalizeClubTeamList,
  normalizeOwnTeamList,
} from './team-model.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-10-01') }))
afterEach(() => void vi.useRealTimers())

const SLOT = { d: [0], a: '18:00', b: '19:00', c: '', m: [] }

function club(...names: string[]): ClubTeamList {
  return normalizeClubTeamList({ eq: names.map(n => ({ id: `e-${n}`, n })) })
}

/**
 * A coach's list of teams, from the names of the club teams that he coaches and those of his own groups. `ap` are the club
 * teams that his list has taken in.
 */
function own(coached: string[], groups: string[] = []) {
  return normalizeOwnTeamList({
    eq: coached.map((n, k) => ({ id: `q-${n}`, n, k, of: `e-${n}`, s: [SLOT] })),
    gr: groups.map((n, k) => ({ id: `q-${n}`, n, k: k + coached.length, s: [SLOT] })),
    ap: coached.map(n => `e-${n}`),
  })
}

function names(teams: readonly { n: string }[]): string {
  return teams.map(team => team.n).join(', ')
}

function idMaker() {
  let count = 0
  return (kind: 'q' | 'e') => `${kind}${++count}`
}

test('a team name that is taken, in whatever case and accents, gets the next free number', () => {
  const long = 'x'.repeat(40)
  const list = own(['Alevín'], ['Alevín (2)', long])
  expect(uniqueTeamName(list, ' ALEVÍN (2) ')).toBe('ALEVÍN (3)')
  expect(uniqueTeamName(list, 'alevin')).toBe('alevin (3)')
  expect(uniqueTeamName(list, 'Alevín', 'q-Alevín')).toBe('Alevín')
  expect(uniqueTeamName(list, long)).toBe(`${'x'.repeat(36)} (2)`)
  const emoji = `${'x'.repeat(35)}🧤yyy`
  expect(uniqueTeamName(own([emoji]), emoji)).toBe(`${'x'.repeat(35)} (2)`)
})

describe('groups', () => {
  test('a new group takes the first free colour and the current season', () => {
    const added = addGroup(own(['A'], ['B']), ' C ', idMaker())
    expect(added).toMatchObject({ id: 'q1', doc: { gr: [{}, { n: 'C', k: 2, t: '2026-27', s: [] }] } })
  })

  test.each([
    [' ', 0, 'Escribe el nombre del grupo.'],
    ['a', 0, 'Ya tienes un equipo o grupo con ese nombre.'],
    ['Nuevo', 8, 'Puedes tener hasta 8 grupos propios.'],
  ])('a new group "%s" beside %i others is refused', (name, groups, message) => {
    const list = own(
      ['A'],
      Array.from({ length: groups }, (_, i) => `G${i}`),
    )
    expect(addGroup(list, name)).toBe(message)
  })

  test('groups are marked; `unhiddenTeams` leaves out hidden ones, `mergedTeams` does not', () => {
    const list = normalizeOwnTeamList({ gr: [{ n: 'A', hid: true }, { n: 'B' }] })
    expect(names(mergedTeams(list))).toBe('A, B')
    expect(unhiddenTeams(list)).toMatchObject([{ n: 'B', g: true }])
  })
})

describe('editing a team', () => {
  const list = own(['A', 'B'])

  test("a name or colour that a coach changes stops following the club's until he changes it back", () => {
    const edited = editTeam(list, club('A', 'B'), 'q-A', { n: 'Mi A', k: 5 })
    expect(edited).toMatchObject({
      doc: { eq: [{ n: 'Mi A', k: 5, nm: true, km: true, s: [SLOT] }, {}] },
      renamed: { id: 'q-A', from: 'A', to: 'Mi A' },
    })
    const back = editTeam((edited as { doc: typeof list }).doc, club('A', 'B'), 'q-A', { n: 'A', k: 0 })
    expect(sameTeams((back as { doc: typeof list }).doc, list)).toBe(true)
  })

  test('a name or colour that only the club has changed still follows the club after an edit', () => {
    const official = club('A', 'B')
    official.eq = official.eq.map(team => ({ ...team, n: `${team.n} Honor`, m: 'Fútbol 7', k: 6 }))
    const edited = mergedTeams(list).map(team => ({ ...team, p: '3', ...(team.n === 'B' && { k: 5 }) }))
    const mine = applyTeamEdits(list, official, edited).doc
    const again = applyTeamEdits(mine, official, mergedTeams(mine)).doc
    const { doc } = reconcileCoachedTeams({ mine: again, teams: ['e-A', 'e-B'], official })
    expect(doc.eq).toMatchObject([
      { n: 'A Honor', m: 'Fútbol 7', k: 6, p: '3' },
      { n: 'B Honor', m: 'Fútbol 7', k: 5, km: true },
    ])
  })

  test.each([
    ['q-A', { n: ' ' }, 'El nombre no puede quedar vacío.'],
    ['q-A', { n: 'b ' }, 'Ya tienes un equipo o grupo con ese nombre.'],
    ['q-X', {}, 'No se encuentra el equipo.'],
  ])('%s with %j is refused', (id, patch, message) => {
    expect(editTeam(list, club('A', 'B'), id, patch)).toBe(message)
  })
})

test('a club team that becomes a group keeps everything but its link to the club', () => {
  const list = turnIntoGroup(own(['A'], ['B']), 'q-A')
  expect(list).toMatchObject({ eq: [], gr: [{ n: 'B' }, { id: 'q-A', n: 'A', s: [SLOT] }], ap: [] })
  expect(list.gr[1]).not.toHaveProperty('of')
})

describe('coaching club teams', () => {
  function reconcile(input: Partial<ReconcileInput>) {
    return reconcileCoachedTeams({ mine: own([]), teams: [], official: club(), mk: idMaker(), ...input })
  }
  const KITS = { v: 1, t: 1, kits: [], ct: [{ n: 'Ana', r: '', t: '', e: '' }] } satisfies KitsAndStaff

  test("a new team comes with the administrator's season, and with its kits and staff", () => {
    const result = reconcile({
      teams: ['e-A', 'e-A', 'e-X'],
      official: club('A'),
      admin: own(['A']),
      eqxOf: () => KITS,
    })
    expect(result.doc).toMatchObject({ eq: [{ id: 'q1', of: 'e-A', n: 'A', s: [SLOT] }], ap: ['e-A'] })
    expect(result).toMatchObject({ changed: true, added: [{ id: 'q1', of: 'e-A' }], left: [] })
    expect(result.eqx.get('q1')).toEqual(KITS)
  })

  test("a club team whose name is taken gets another name until the club's own is free", () => {
    const coachingA = { teams: ['e-A'], official: club('A') }
    const { doc } = reconcile({ mine: own([], ['a']), ...coachingA })
    expect(doc.eq).toMatchObject([{ n: 'A (club)' }])
    expect(reconcile({ mine: doc, ...coachingA }).changed).toBe(false)
    const freed = { ...doc, gr: [] }
    expect(reconcile({ mine: freed, ...coachingA }).doc.eq).toMatchObject([{ n: 'A' }])

    // Earlier versions marked "A (club)" as if the coach had chosen this name. While "A" is taken, the mark is removed: the
    // app would give the same name. Once "A" is free, the name counts as the coach's own, and stays.
    const marked = (list: typeof doc) => ({
      ...list,
      eq: list.eq.map(team => ({ ...team, nm: true as const })),
    })
    expect(sameTeams(reconcile({ mine: marked(doc), ...coachingA }).doc, doc)).toBe(true)
    expect(reconcile({ mine: marked(freed), ...coachingA }).changed).toBe(false)
  })

  test('if the club gives a team the name that its coach had chosen, the name follows the club again', () => {
    const mine = own(['A', 'B'])
    mine.eq = mine.eq.map(team => ({ ...team, nm: true, km: true, k: 7 }))
    const official = club('A', 'B')
    official.eq[1]!.n = 'Bé'
    const { doc } = reconcile({ mine, teams: ['e-A', 'e-B'], official })
    expect(doc.eq.map(({ n, k, nm, km }) => ({ n, k, nm, km }))).toEqual([
      { n: 'A', k: 7, km: true },
      { n: 'B', k: 7, nm: true, km: true },
    ])
  })

  test('teams exchange names, and a new one takes a name that was given up', () => {
    const names = { 'e-A': 'B', 'e-B': 'A', 'e-C': 'D', 'e-new': 'C' }
    const official = normalizeClubTeamList({ eq: Object.entries(names).map(([id, n]) => ({ id, n })) })
    const { doc, renamed } = reconcile({ mine: own(['A', 'B', 'C']), teams: Object.keys(names), official })
    expect(doc.eq.map(({ of, n }) => [of, n])).toEqual(Object.entries(names))
    expect(renamed.map(({ from, to }) => from + to)).toEqual(['AB', 'BA', 'CD'])
  })

  test('a team keeps its old name if a group has the new one; then no other team gets the old name', () => {
    const official = normalizeClubTeamList({
      eq: [
        { id: 'e-A', n: 'Mío' },
        { id: 'e-B', n: 'A' },
      ],
    })
    const { doc } = reconcile({ mine: own(['A', 'B'], ['Mío']), teams: ['e-A', 'e-B'], official })
    expect(doc.eq.map(({ n }) => n)).toEqual(['A', 'B'])
  })

  test('a team that the coach gives up, or that the club removes, becomes a group', () => {
    const result = reconcile({ mine: own(['A', 'B', 'C']), teams: ['e-B', 'e-C'], official: club('A', 'C') })
    expect([names(result.doc.eq), names(result.doc.gr)]).toEqual(['C', 'A, B'])
    expect(result.left).toEqual([
      { id: 'q-A', of: 'e-A' },
      { id: 'q-B', of: 'e-B' },
    ])
  })

  test('a club team that the coach has deleted from his list is not added again, though he still coaches it', () => {
    const mine = { ...own(['A']), eq: [] }
    const result = reconcile({ mine, teams: ['e-A'], official: club('A') })
    expect(result).toMatchObject({ changed: false, doc: { eq: [], ap: ['e-A'] } })
  })

  test("a team gets the club's new name unless the coach renamed it or another team has that name", () => {
    const official = club('A', 'B', 'C')
    official.eq = official.eq.map(team => ({ ...team, n: `${team.n} nuevo`, k: 7 }))
    const mine = own(['A', 'B', 'C'], ['C nuevo'])
    mine.eq[1]!.nm = true
    const result = reconcile({ mine, teams: ['e-A', 'e-B', 'e-C'], official })
    expect(names(result.doc.eq)).toBe('A nuevo, B, C')
    expect(result.doc.eq.map(team => team.k)).toEqual([7, 7, 7])
    expect(result.renamed).toEqual([{ id: 'q-A', from: 'A', to: 'A nuevo' }])
  })

  test("a coach's list has room for all the club's teams", () => {
    const all = Array.from({ length: MAX_CLUB_TEAMS }, (_, i) => `Equipo ${i + 1}`)
    const result = reconcile({ mine: own([]), teams: all.map(n => `e-${n}`), official: club(...all) })
    expect(names(normalizeOwnTeamList(result.doc).eq)).toBe(all.join(', '))
  })
})

describe('a list edited on screen', () => {
  test('changes, adds and removes teams', () => {
    const list = own(['A'], ['B', 'C'])
    const [a, b] = mergedTeams(list)
    const edited = [
      { ...a, off: ['2026-12-25'] },
      { ...b, n: 'Bé', ed: true },
      { n: 'Nuevo', p: '3' },
      { n: ' ' },
    ]
    const result = applyTeamEdits(list, club('A'), edited, idMaker())
    expect(result.doc.eq).toMatchObject([{ n: 'A', of: 'e-A', off: ['2026-12-25'] }])
    expect(result.doc.gr).toMatchObject([{ n: 'Bé' }, { id: 'q1', n: 'Nuevo', p: '3' }])
    expect(result.renamed).toEqual([{ id: 'q-B', from: 'B', to: 'Bé' }])
    expect(names(result.removed)).toBe('C')
    expect(result.doc.ap).toEqual(['e-A'])

    const again = applyTeamEdits(result.doc, club('A'), [a, ...result.doc.gr], idMaker())
    expect(again.doc.eq[0]!.off).toBeUndefined()
  })

  test('changes nothing if it is the same as before', () => {
    const list = own(['A'], ['B'])
    list.eq[0]!.off = ['2026-12-25']
    expect(sameTeams(applyTeamEdits(list, club('A'), mergedTeams(list)).doc, list)).toBe(true)
  })

  test('a team renamed to a name that is taken gets a number, and keeps its other changes', () => {
    const list = own([], ['A', 'B'])
    const [a, b] = mergedTeams(list)
    const { doc } = applyTeamEdits(list, club(), [
      { ...a, n: 'B', p: '4' },
      { ...b, n: '' },
    ])
    expect(doc.gr).toMatchObject([{ n: 'B (2)', p: '4' }, { n: 'B' }])
  })
})

describe("the club's list", () => {
  test('adds and edits teams', () => {
    const added = addClubTeamEntry(club('A'), { n: ' B ', m: 'Fútbol 7' }, idMaker())
    expect(added).toMatchObject({ id: 'e1', doc: { eq: [{}, { n: 'B', m: 'Fútbol 7', k: 1 }] } })
    // Lists of earlier versions may hold two names that differ only in accents. These teams can still be edited.
    expect(editClubTeamEntry(club('Alevín', 'Alevin'), 'e-Alevín', { k: 9.5, m: 'x' })).toMatchObject({
      eq: [{ n: 'Alevín', k: 7, m: '' }, {}],
    })
  })

  test.each([
    [addClubTeamEntry(club('A'), { n: '' }), 'Escribe el nombre del equipo.'],
    [addClubTeamEntry(club('A'), { n: 'a' }), 'Ya hay un equipo del club con ese nombre.'],
    [
      addClubTeamEntry(club(...Array.from({ length: 30 }, (_, i) => `${i}`)), { n: 'A' }),
      'La lista del club admite hasta 30 equipos.',
    ],
    [editClubTeamEntry(club('A', 'B'), 'e-A', { n: 'b' }), 'Ya hay un equipo del club con ese nombre.'],
    [editClubTeamEntry(club('A'), 'e-A', { n: ' ' }), 'El nombre no puede quedar vacío.'],
    [editClubTeamEntry(club('A'), 'x', {}), 'No se encuentra el equipo.'],
  ])('refuses: %s', (answer, message) => expect(answer).toBe(message))
})

test('kits and staff come from the common list where the club teams share them, else from the team', () => {
  const official = { ...club(), igual: { kits: false, ct: true } }
  const staff = (n: string) => [{ n, r: '', t: '', e: '' }]
  const common: KitsAndStaff = { v: 1, t: 5, kits: [], ct: staff('Común') }
  const team: KitsAndStaff = { v: 1, t: 3, kits: [], ct: staff('Propio') }
  expect(effectiveKitsAndStaff(official, common, team)).toEqual({ v: 1, t: 5, kits: [], ct: staff('Común') })
  expect(effectiveKitsAndStaff(official, undefined, team).ct).toEqual([])
})

test('the teams, kits and staff in a club document of an earlier version get documents of their own', () => {
  const old = {
    club: { name: 'CD Norba', c1: '#00AA00' },
    info: {
      sg: 'CDN',
      eq: [{ n: 'A', s: [SLOT] }, { n: ' a' }, {}, { n: 'B' }],
      kits: [{}],
      ct: [{ n: 'Ana' }],
    },
  }
  const split = splitLegacyClub(old, idMaker(), 9)
  expect(split.official).toMatchObject({
    t: 9,
    eq: [{ id: 'e1', n: 'A' }, { n: 'B' }],
    igual: { kits: true },
  })
  expect(split.mine).toMatchObject({
    eq: [
      { id: 'q2', of: 'e1', s: [SLOT] },
      { n: 'B', k: 3 },
    ],
  })
  expect(split.teams).toEqual(split.mine.ap)
  expect(split.common).toMatchObject({ kits: [{ c1: '#00aa00' }], ct: [{ n: 'Ana' }] })
  expect(split.club).toEqual({ club: old.club, info: { sg: 'CDN' } })
  expect(splitLegacyClub(undefined)).toMatchObject({ mine: { eq: [] }, club: { club: null, info: {} } })
})

test('if two devices begin the same season, the one that was stored first stays as it is', () => {
  const seen = own([], ['Sábado'])
  const begun = (n: string) => ({
    ...seen,
    gr: seen.gr.map(team => ({
      ...team,
      t: '2030-31',
      ms: [{ id: n, n, a: '2030-09-01', b: '2030-09-30', c: '' }],
    })),
  })
  const stored = begun('m1')
  expect(mergedTeamLists(stored, seen, begun('m2'))).toEqual(stored)
})

test('a club team that the coach gives up on one device keeps what he changes in it on another', () => {
  const seen = own(['Juvenil'], ['Sábado'])
  const left = turnIntoGroup(seen, 'q-Juvenil')
  const changed = { ...seen, eq: seen.eq.map(team => ({ ...team, p: '4' })) }
  for (const [stored, made] of [
    [left, changed],
    [changed, left],
  ] as const) {
    const { eq, gr, ap } = mergedTeamLists(stored, seen, made)
    expect({ eq, ap, names: names(gr) }).toEqual({ eq: [], ap: [], names: 'Sábado, Juvenil' })
    expect(gr[1]).toEqual({ ...left.gr[1], p: '4' })
  }
})

// "*" marks a name that the coach has given the team himself. A change from "Club*" to "Club" removes only this mark. "Here"
// is the device that saves its change last, after another device has stored its own.
test.each([
  ['Mío*', 'Club*', 'Club', 'Mío*', 'a name given on another device wins if only the mark was removed here'],
  ['Mío*', 'Club', 'Club nuevo', 'Mío*', "a name given on another device wins over the club's new name"],
  ['Club', 'Mío*', 'Tuyo*', 'Tuyo*', "a name given here wins over the club's name on another device"],
  ['Tuyo*', 'Mío*', 'Club', 'Club', "the club's name, if chosen here, wins over one given on another device"],
  ['Club', 'Club*', 'Club*', 'Club', 'once another device follows the club again, this one does, too'],
])('a team stored as %s, and changed from %s to %s here, becomes %s: %s', (stored, seen, made, merged) => {
  const list = (name: string, p = '') => {
    const { eq, ...rest } = own(['A'])
    const mark = name.endsWith('*') && { nm: true as const }
    return { ...rest, eq: eq.map(team => ({ ...team, n: name.replace('*', ''), p, ...mark })) }
  }
  expect(sameTeams(mergedTeamLists(list(stored), list(seen), list(made, '4')), list(merged, '4'))).toBe(true)
})
