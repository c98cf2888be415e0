import { beforeEach, describe, expect, test } from 'vitest'
import { sleep } from '../../core/base/pace.ts'
import { teamSync } from '../../core/teams/save-teams.ts'
import { pendingTeamRemovals } from '../../library/filing/removal-choices.ts'
import { clubDraftInfo, type DraftTeam, openClubDraft } from '../base/club-draft.ts'
import { saveClubTeams } from '../base/club-saving.ts'
import { cycle, sampleTeam, slot } from '../base/sample-team.ts'
import { nextSeasonContent } from '../base/season-rules.ts'
import { watchClub } from '../base/shown-club.ts'
import { openTestClub } from '../base/test-club.ts'
import {
  acceptTeamCard,
  addOwnGroup,
  changeSeason,
  discardTeamCard,
  editDraftTeam,
  openTeamCard,
  removeDraftTeam,
  tabForError,
} from './team-cards.ts'

const JUVENIL = sampleTeam({ s: [slot([0])] })
const CADETE = sampleTeam({ id: 'q2', n: 'Cadete', k: 1 })

let club: Awaited<ReturnType<typeof openTestClub>>
const listed = () => clubDraftInfo().eq!
const edit = (index: number, fields: Partial<DraftTeam>) =>
  editDraftTeam(index, team => Object.assign(team, fields))

async function openPage(teams: DraftTeam[]) {
  club = await openTestClub(teams)
  openClubDraft()
  openTeamCard('q1')
}

watchClub()
beforeEach(() => openPage([JUVENIL, CADETE]))

test.each<[Partial<DraftTeam>, string]>([
  [{ n: ' ' }, 'datos'],
  [{ tb: '2025-06-30' }, 'temp'],
  [{ ms: [cycle('A', '2025-06-01')] }, 'meso'],
  [{ s: [{ ...slot([0]), b: '17:00' }] }, 'hor'],
])('a card with the invalid %j stays open, on the tab %s', (fields, tab) => {
  edit(0, fields)
  const message = acceptTeamCard(0)
  expect(listed()[0]).toMatchObject({ ed: true, err: message })
  expect(tabForError(message)).toBe(tab)
})

test('an accepted card is tidied and saved', async () => {
  const ms = [cycle('B', '2026-01-07', '2026-05-31'), cycle('A')]
  edit(0, { n: ' Juvenil A ', ms, s: [slot([]), slot([3])] })
  expect(acceptTeamCard(0)).toBe('')
  expect((await club.storedTeams())[0]).toMatchObject({
    n: 'Juvenil A',
    ms: [{ n: 'A' }, { n: 'B' }],
    s: [{ d: [3] }],
  })
  expect(club.messages).toEqual(['Guardado'])
})

test("editing a team doesn't copy the other teams", () => {
  const [, other] = listed()
  edit(0, { n: 'J' })
  expect(listed()[1]).toBe(other)
})

test('a new group takes a free colour and disappears when discarded; a ninth cannot be added', async () => {
  discardTeamCard()
  expect(addOwnGroup()).toBe(true)
  expect(listed()[2]).toMatchObject({ n: '', k: 2, ed: true })
  discardTeamCard()
  expect(listed()).toHaveLength(2)

  await openPage([...'abcdefgh'].map(n => sampleTeam({ id: n, n })))
  expect(addOwnGroup()).toBe(false)
})

test('a save that ends late leaves open the card that was opened meanwhile', async () => {
  edit(0, { p: '3', ed: false })
  const saving = saveClubTeams()
  openTeamCard('q2')
  edit(1, { p: '2' })
  expect(await saving).toBe(true)
  expect(listed()[1]).toMatchObject({ ed: true, p: '2' })
})

test("a club team's new name is stored in the club's list before the administrator's own", async () => {
  await openPage([{ ...JUVENIL, of: 't1' }])
  edit(0, { n: 'Juvenil A', p: '3' })
  await saveClubTeams()
  const [stored] = await club.storedTeams()
  expect(stored).toMatchObject({ n: 'Juvenil A', p: '3' })
  // `nm` would mark the name as one that the coach has given the team only for himself.
  expect(stored).not.toHaveProperty('nm')
  // The documents `eqn_…`, which hold former names, are left out.
  expect(club.written().filter(name => name.startsWith('eq') && !name.startsWith('eqn'))).toEqual([
    'eqclub',
    'equipos',
  ])
  expect(club.messages).toEqual(['Guardado'])
})

test("if the club's list can't be saved, the message says so instead of «Guardado»", async () => {
  await openPage([{ ...JUVENIL, of: 't1' }])
  club.breakDown('eqclub')
  edit(0, { n: 'Juvenil A' })
  await saveClubTeams()
  expect(club.messages).toHaveLength(1)
  expect(club.messages).not.toContain('Guardado')
})

describe('removing a group', () => {
  test("passes on the choice about the group's folders under its saved name, and only for that save", async () => {
    let choicesAtSync: unknown
    teamSync.sync = () => {
      choicesAtSync = [...pendingTeamRemovals]
    }
    edit(0, { n: 'Cadete' })
    await removeDraftTeam(0, 'all')
    teamSync.sync = undefined
    expect(choicesAtSync).toEqual([['Juvenil', 'all']])
    expect(await club.storedTeams()).toMatchObject([{ id: 'q2', n: 'Cadete' }])
    expect(pendingTeamRemovals.size).toBe(0)
  })

  test('forgets the choice about the folders if the save fails', async () => {
    club.breakDown('equipos')
    await removeDraftTeam(0, 'all')
    expect(pendingTeamRemovals.size).toBe(0)
    expect(listed()).toHaveLength(2)
  })
})

describe('a new season', () => {
  const begin = () => changeSeason(0, nextSeasonContent(listed()[0]!, '2026-27', 'all'))

  test("archives the card's own team whatever name is typed, and takes the unsaved edits along", async () => {
    edit(0, { n: 'Cadete', s: [slot([4])] })
    expect(await begin()).toBe('')
    expect(await club.storedSeasons()).toEqual(['Juvenil 2025-26'])
    expect(await club.storedTeams()).toMatchObject([
      { id: 'q1', t: '2026-27', s: [{ d: [4] }] },
      { id: 'q2', n: 'Cadete', t: '2025-26' },
    ])
    expect(listed().map(({ ed }) => !!ed)).toEqual([true, false])
  })

  test('is saved only after the past one has been archived', async () => {
    club.slowDown('temporadas')
    await begin()
    await sleep(0)
    expect(club.written()).toEqual(['temporadas', 'eqn_juvenil', 'equipos'])
  })

  test('that cannot be saved leaves card and archive as they were', async () => {
    club.breakDown('equipos')
    expect(await begin()).toBe('No se pudo guardar el equipo.')
    await sleep(0)
    expect(await club.storedSeasons()).toEqual([])
    expect(listed()[0]).toMatchObject({ t: '2025-26', ed: true })
  })
})
