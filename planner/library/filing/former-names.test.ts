import { beforeEach, expect, test, vi } from 'vitest'
import { loadWeekGoals } from '../../core/agenda/week-goals.ts'
import { getSessionStore, sessionStore } from '../../core/sessions/session-store.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import { recordTeamNames } from '../../core/teams/team-names.ts'
import { allTeams, readTeamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { followFormerNames } from './former-names.ts'
import { CADETE, DAY, JUVENIL, type MemoryLibrary, memoryLibrary, TREE } from './memory-library.ts'

vi.mock('../../shell/dialogs/toast.ts')

const SUMMER = 'Juvenil/2025-26/Verano'

let library: MemoryLibrary

beforeEach(async () => {
  library = memoryLibrary()
  library.session('V')
  await library.enter()
})

/** Renames a team, but not its days and folders, as if the page were closed at once. */
async function rename(id: string, n: string) {
  await saveOwnTeams(allTeams().map(team => (team.id === id ? { ...team, n } : team)))
  await library.client.uploaded()
}

async function follow() {
  await followFormerNames(library.store, TREE, visibleTeams())
  return (await library.stored()).days
}

test.each([
  ['twice', ['Sub-19', 'Sub-20'], 'Sub-20'],
  ['and back', ['Sub-19', 'Juvenil'], 'Juvenil'],
  ['to the same in capitals', ['Sub-19', 'JUVENIL'], 'JUVENIL'],
])('a team that is renamed %s gets the days under any of its names', async (_, names, last) => {
  for (const name of names) await rename(JUVENIL.id, name)
  library.place('V', 'Juvenil', DAY.summer)
  library.place('V', 'Sub-19', DAY.autumn)
  await library.enter()
  expect(await follow()).toEqual([`${last} ${DAY.summer} V`, `${last} ${DAY.autumn} V`])
})

test("a day gets its team's exact name where earlier versions kept it as it was typed", async () => {
  library.place('V', 'Júvenil', DAY.summer)
  library.place('V', 'juvenil', DAY.autumn)
  await library.enter()
  expect(await follow()).toEqual([`Juvenil ${DAY.summer} V`, `Juvenil ${DAY.autumn} V`])
})

test('a team name that was typed in small letters is not taken for one with other accents', async () => {
  library.write('opts/equipos', { gr: [JUVENIL, { ...JUVENIL, id: 'q3', n: 'Júvenil' }] })
  library.place('V', 'júvenil', DAY.summer)
  await library.enter()
  expect(await follow()).toEqual([`Júvenil ${DAY.summer} V`])
})

test('days go to the team that had their name last, even if it has been renamed since', async () => {
  await rename(JUVENIL.id, 'Sub-19')
  await rename(CADETE.id, 'Juvenil')
  library.place('V', 'Juvenil', DAY.summer)
  await library.enter()
  expect(await follow()).toEqual([`Juvenil ${DAY.summer} V`])
  await rename(CADETE.id, 'Sub-16')
  expect(await follow()).toEqual([`Sub-16 ${DAY.summer} V`])
})

test('a device with an outdated list of teams does not rename days back', async () => {
  const before = library.read('opts/equipos')!
  library.place('V', 'Juvenil', DAY.autumn)
  await library.enter()
  await rename(JUVENIL.id, 'Sub-19')
  await follow()
  const renamed = library.read('opts/equipos')!
  library.place('V', 'Sub-19', DAY.summer)
  library.write('opts/equipos', before)
  await library.enter()
  library.write('opts/equipos', renamed)
  expect(await follow()).toEqual([`Sub-19 ${DAY.summer} V`, `Sub-19 ${DAY.autumn} V`])
  expect(allTeams().map(({ n }) => n)).toContain('Sub-19')
})

test('days keep a former name that now belongs to a team which this device does not know yet', async () => {
  await rename(JUVENIL.id, 'Sub-19')
  library.write('opts/equipos', { gr: [...allTeams(), { ...JUVENIL, id: 'q3' }] })
  library.place('V', 'Juvenil', DAY.summer)
  await sessionStore.refresh(TREE, library.store)
  expect(await follow()).toEqual([`Juvenil ${DAY.summer} V`])
})

test("each team gets its own days if one took the other's old name before any day was renamed", async () => {
  await rename(JUVENIL.id, 'Sub-19')
  await rename(CADETE.id, 'Juvenil')
  library.place('V', 'Juvenil', DAY.summer)
  library.place('V', 'Cadete', DAY.autumn)
  await library.enter()
  expect(await follow()).toEqual([`Juvenil ${DAY.autumn} V`, `Sub-19 ${DAY.summer} V`])
})

test('days get the new name though the list of teams is read again meanwhile', async () => {
  library.place('V', 'Juvenil', DAY.summer)
  await library.enter()
  await rename(JUVENIL.id, 'Sub-19')
  const teams = visibleTeams()
  await readTeamStore()
  await followFormerNames(library.store, TREE, teams)
  expect((await library.stored()).days).toEqual([`Sub-19 ${DAY.summer} V`])
})

test('days are left alone while their teams are being renamed: the rename changes them, too', async () => {
  library.place('V', 'Cadete', DAY.summer)
  await library.enter()
  const following = follow()
  const [juvenil, cadete] = allTeams()
  await saveOwnTeams([
    { ...juvenil, n: 'Sub-19' },
    { ...cadete, n: 'Juvenil' },
  ])
  expect(await following).toEqual([`Cadete ${DAY.summer} V`])
})

test("if another device renames some of a team's days meanwhile, the others are renamed, too", async () => {
  library.place('V', 'Juvenil', DAY.summer)
  library.place('V', 'Juvenil', DAY.autumn)
  await library.enter()
  await rename(JUVENIL.id, 'Sub-19')
  const following = follow()
  library.write(`cal/V Juvenil ${DAY.summer}`, { tid: 'V', team: 'Sub-19', date: DAY.summer })
  expect(await following).toEqual([`Sub-19 ${DAY.summer} V`, `Sub-19 ${DAY.autumn} V`])
})

test("a removed team's days don't go to another team that once had the same name", async () => {
  await rename(JUVENIL.id, 'Sub-19')
  await saveOwnTeams([...allTeams(), { n: 'Juvenil' }])
  await saveOwnTeams(allTeams().filter(({ n }) => n !== 'Juvenil'))
  library.place('V', 'Juvenil', DAY.summer)
  await library.enter()
  expect(await follow()).toEqual([`Juvenil ${DAY.summer} V`])
})

test.each([
  ['is removed with its sessions, but not with those filed later', [], [`${SUMMER}: N`, 'trash: M']],
  [
    'stays if another mesocycle has the same name now',
    [{ ...JUVENIL.ms[0], id: 'm9' }],
    [`${SUMMER}: M`, `${SUMMER}: N`],
  ],
])('the folder of a removed mesocycle %s', async (_, ms, sessions) => {
  library = memoryLibrary()
  library.session('M')
  library.session('N')
  const gone = JUVENIL.ms.map(cycle => ({ ...cycle, gone: 'all' }))
  await recordTeamNames(library.store, TREE, [{ ...JUVENIL, ms: gone }])
  library.write('opts/equipos', { gr: [{ ...JUVENIL, ms }, CADETE] })
  library.folder('Juvenil/2025-26/Invierno')
  for (const name of ['M', 'N']) {
    library.folder(SUMMER, 'tr', name)
    await library.enter()
    await follow()
  }
  expect((await library.stored()).sessions).toEqual(sessions)
})

test('once no former name is left, nothing is read from the server', async () => {
  library.place('V', 'Juvenil', DAY.summer)
  library.write('wk/Juvenil|2025-08-18', { goal: 'Salidas' })
  await library.enter()
  await loadWeekGoals(library.store, TREE)
  await rename(JUVENIL.id, 'Sub-19')
  await follow()
  library.server.log.length = 0
  await follow()
  expect(library.server.log).toEqual([])
  expect(getSessionStore().places).toHaveLength(1)
})
