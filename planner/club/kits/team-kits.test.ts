import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { sleep } from '../../core/base/pace.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import { kitsAndStaffOf, kitsAndStaffOfClubTeam } from '../../core/teams/kits-store.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import { allTeams, teamStore } from '../../core/teams/team-store.ts'
import { clubPageState } from '../base/club-page-state.ts'
import { leaveClub } from '../base/club-saving.ts'
import { clubCloud, loadClubForProfile } from '../base/club-store.ts'
import { sampleTeam } from '../base/sample-team.ts'
import { openTestClub } from '../base/test-club.ts'
import { defaultKit } from './kits.ts'
import {
  changeTeamList,
  copyToTeams,
  flushTeamLists,
  kitsTeams,
  replacesOtherKits,
  setPartShared,
  teamListEditor,
} from './team-kits.ts'

const TEAMS = ['Juvenil', 'Cadete'].map((n, i) => sampleTeam({ id: `q${i}`, of: `t${i}`, n }))
const person = (n: string) => ({ n, r: '', t: '', e: '' })
const storedStaff = async (team: string) => (await kitsAndStaffOfClubTeam(team)).ct.map(({ n }) => n)

let club: Awaited<ReturnType<typeof openTestClub>>
beforeEach(async () => {
  club = await openTestClub(TEAMS)
})

async function showStaff(team: string) {
  const editor = teamListEditor('ct', team)
  onTestFinished(editor.show())
  await flushTeamLists()
  return { ...editor, add: (n: string) => editor.change(staff => [...staff, person(n)]) }
}

test("the administrator's own teams are listed beside the club's, each with its own staff", async () => {
  await saveOwnTeams([...allTeams(), sampleTeam({ id: 'own', n: 'Escuela' })])
  expect(kitsTeams().map(({ n }) => n)).toEqual(['Juvenil', 'Cadete', 'Escuela'])
  const { id } = kitsTeams()[2]!
  await changeTeamList('ct', id, () => [person('Eva')])
  await copyToTeams('ct', 't0', [id])
  expect((await kitsAndStaffOf(id)).ct).toEqual([])
  await changeTeamList('ct', id, () => [person('Jon')])
  expect([(await kitsAndStaffOf(id)).ct.map(({ n }) => n), await storedStaff('t0')]).toEqual([['Jon'], []])
})

test('if a list cannot be read, its editor says why', async () => {
  club.breakDown('eqx_t0')
  expect((await showStaff('t0')).state.getState()).toEqual({ failure: OFFLINE_NO_DATA_MSG })
})

test('a change that cannot be saved is reported, prevents copying the list, and is saved by the next try', async () => {
  await changeTeamList('ct', 't0', () => [person('Eva')])
  await setPartShared('ct', true, 't0')
  const editor = await showStaff('t0')
  // A change for one team ends the sharing. For that, every team's list has to be read.
  const mend = club.breakDown('eqx_t1')
  editor.add('Jon')
  expect(await copyToTeams('ct', 't0', ['t1'])).toBe(OFFLINE_NO_DATA_MSG)
  expect(club.messages).toEqual([OFFLINE_NO_DATA_MSG])

  mend()
  expect(await flushTeamLists()).toBe('')
  expect([await storedStaff('t0'), await storedStaff('t1')]).toEqual([['Eva', 'Jon'], ['Eva']])
})

test('a change is saved at once; while the coach is typing, only when he pauses', async () => {
  const editor = await showStaff('t0')
  editor.add('Eva')
  await expect.poll(() => storedStaff('t0'), { timeout: 300 }).toEqual(['Eva'])
  editor.add('Jon')
  // Saving twice at once writes only once, and saving an unchanged list writes nothing.
  await Promise.all([editor.flush(), editor.flush()])
  editor.change(staff => [...staff])
  await editor.flush()
  expect(club.written()).toEqual(['eqx_t0', 'eqx_t0'])
  editor.change(() => [person('E')], true)
  await sleep(300)
  expect(await storedStaff('t0')).toEqual(['Eva', 'Jon'])
  await expect.poll(() => storedStaff('t0')).toEqual(['E'])
})

test('leaving the profile waits until the last change is stored', async () => {
  const editor = await showStaff('t0')
  editor.add('Eva')
  let staff: Promise<string[]> | undefined
  await leaveClub(() => {
    staff = storedStaff('t0')
  })
  expect(await staff).toEqual(['Eva'])
})

test('the shown list takes over a change that is made outside its editor', async () => {
  const editor = await showStaff('t0')
  editor.add('Eva')
  // Until the change is stored, closing the page would lose it.
  expect(clubCloud()?.isSaving()).toBe(true)
  await changeTeamList('ct', 't0', staff => staff.slice(1))
  editor.add('Jon')
  await editor.flush()
  expect(await storedStaff('t0')).toEqual(['Jon'])
  expect(clubCloud()?.isSaving()).toBe(false)
})

test.each([
  ['an edit', () => changeTeamList('kits', 't0', () => [defaultKit()])],
  ['a copy', () => copyToTeams('kits', 't1', ['t0'])],
])('%s of the kits keeps the staff that another device has stored meanwhile', async (_, change) => {
  await showStaff('t0')
  club.writeElsewhere('eqx_t0', { v: 1, t: 2, ct: [person('Eva')] })
  expect(await change()).toBe('')
  expect(await storedStaff('t0')).toEqual(['Eva'])
})

test('adding a person keeps the one that another device has added, and then both are shown', async () => {
  const editor = await showStaff('t0')
  editor.add('Eva')
  await editor.flush()
  club.writeElsewhere('eqx_t0', { v: 1, t: 2, ct: ['Eva', 'Jon'].map(person) })
  editor.add('Ana')
  await editor.flush()
  await flushTeamLists()
  expect(await storedStaff('t0')).toEqual(['Eva', 'Jon', 'Ana'])
  expect(editor.state.getState().list?.map(({ n }) => n)).toEqual(['Eva', 'Jon', 'Ana'])
})

test('saving a list twice at once does not bring back people that another device has removed', async () => {
  await changeTeamList('ct', 't0', () => [person('Eva')])
  const editor = await showStaff('t0')
  editor.add('Jon')
  club.writeElsewhere('eqx_t0', { v: 1, t: 2, ct: [] })
  // The second save begins as soon as the first one shows in the team store.
  let again: Promise<string> | undefined
  onTestFinished(
    teamStore.subscribe(() => {
      again ??= editor.flush()
    }),
  )
  await editor.flush()
  await again
  expect(await storedStaff('t0')).toEqual(['Jon'])
})

test('the list stays as it is while a card is open, and then shows what has changed meanwhile', async () => {
  const editor = await showStaff('t0')
  const names = () => editor.state.getState().list?.map(({ n }) => n)
  clubPageState.setState({ closeCard() {} })
  await changeTeamList('ct', 't0', () => [person('Eva')])
  expect(names()).toEqual([])
  clubPageState.setState({ closeCard: undefined })
  await expect.poll(names).toEqual(['Eva'])
})

test('a default kit that another device has renamed meanwhile is not stored twice', async () => {
  const editor = teamListEditor('kits', 't0')
  onTestFinished(editor.show())
  await flushTeamLists()
  const [home, away] = ['Casa', 'Fuera'].map(n => ({ ...defaultKit(), n }))
  editor.change(() => [defaultKit(), away!])
  club.writeElsewhere('eqx_t0', { v: 1, t: 2, kits: [home] })
  await editor.flush()
  expect((await kitsAndStaffOfClubTeam('t0')).kits.map(({ n }) => n)).toEqual(['Casa', 'Fuera'])
})

test.each([
  ['is saved if the same profile is loaded again', 'plan', ['Eva']],
  ['never reaches the profile that is opened next', 'pf_b', []],
])('a late change %s', async (_, tree, stored) => {
  const editor = await showStaff('t0')
  editor.add('Eva')
  const rights = { root: true, admin: true, power: false, actorAdmin: true, canWrite: true }
  await loadClubForProfile('u1', { base: `data/users/u1/a_u1_${tree}`, ...rights })
  await editor.flush()
  expect(await storedStaff('t0')).toEqual(stored)
})

test.each([
  [[], false],
  [['Casa'], false],
  [['Fuera'], true],
])('sharing "Casa" with a team that has %j replaces something: %s', async (names, replaces) => {
  const kits = (list: string[]) => () => list.map(n => ({ ...defaultKit(), n }))
  await changeTeamList('kits', 't0', kits(['Casa']))
  await changeTeamList('kits', 't1', kits(names))
  expect(await replacesOtherKits('t0')).toBe(replaces)
})
