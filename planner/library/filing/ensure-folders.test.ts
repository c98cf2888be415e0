import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadSeasonArchive, resetSeasonArchive } from '../../club/base/season-archive.ts'
import { chainOfFolder, folderMatchesTeam, sameTeamFolder, teamFolderDateRange } from './chains.ts'
import { ensureSeasonFolders, ensureTeamFolders, mirrorExerciseFolders } from './ensure-folders.ts'
import { DAY, type MemoryLibrary, memoryLibrary, TREE } from './memory-library.ts'

let library: MemoryLibrary

beforeEach(() => {
  library = memoryLibrary()
  library.write('opts/temporadas', { eq: { Juvenil: [{ t: '2024-25' }] } })
})

afterEach(() => void vi.useRealTimers())

async function pathOf(folder: Promise<string>): Promise<string> {
  const id = await folder
  await library.client.uploaded()
  return library.pathOf('tr', id)
}

test.each([
  ['Juvenil', DAY.summer, 'Juvenil/2025-26/Verano'],
  [' Juvenil ', DAY.autumn, 'Juvenil/2025-26'],
  ['Juvenil', DAY.past, 'Juvenil/2024-25'],
  ['Juvenil', '2030-01-10', 'Juvenil'],
  ['Sin   ficha', DAY.summer, 'Sin ficha'],
  [' ', DAY.summer, ''],
])('a session of "%s" on %s gets the folder "%s" with one write at most', async (team, date, path) => {
  await library.enter()
  expect(await pathOf(ensureTeamFolders(library.store, TREE, team, date))).toBe(path)
  expect(await pathOf(ensureTeamFolders(library.store, TREE, team, date))).toBe(path)
  expect(await library.writes()).toHaveLength(path ? 1 : 0)
})

test.each([
  ['2023-24', 'Otoño', '2026-06-30', 'Juvenil/2023-24/Otoño'],
  ['', 'Otoño', '2026-06-30', 'Juvenil/2025-26'],
  ['', 'Otoño', '2026-07-01', 'Juvenil'],
])('season "%s" and mesocycle "%s", chosen on %s, lead to "%s"', async (season, mesocycle, today, path) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00`), toFake: ['Date'] })
  await library.enter()
  expect(await pathOf(ensureSeasonFolders(library.store, TREE, 'Juvenil', season, mesocycle))).toBe(path)
})

test('filing under a past date waits for the season archive', async () => {
  await library.enter()
  resetSeasonArchive()
  library.server.rule({ path: `${TREE}/opts/temporadas`, delay: 5 })
  void loadSeasonArchive(library.store, TREE)
  expect(await pathOf(ensureTeamFolders(library.store, TREE, 'Juvenil', DAY.past))).toBe('Juvenil/2024-25')
})

test("a plain folder with a team's name becomes the team's automatic folder", async () => {
  library.folder('JÚVENIL')
  await library.enter()
  expect(await ensureTeamFolders(library.store, TREE, 'Juvenil', '')).toBe('JÚVENIL')
  expect(chainOfFolder('JÚVENIL')).toEqual({ team: 'Juvenil', ses: '', mes: '' })
})

test('folders that another device made meanwhile are used, not duplicated', async () => {
  await library.enter()
  library.folder('Juvenil/2025-26')
  expect(await ensureTeamFolders(library.store, TREE, 'Juvenil', DAY.autumn)).toBe('Juvenil/2025-26')
  expect((await library.stored()).folders).toEqual(['Juvenil', 'Juvenil/2025-26'])
})

test('a plain folder belongs to the team, season and mesocycle whose folder it lies in', async () => {
  library.folder('Juvenil/2025-26/Verano/Ideas')
  library.folder('Plan')
  await library.enter()
  expect(folderMatchesTeam('Juvenil/2025-26/Verano/Ideas', 'JUVENIL', '2025-26', 'VERANO')).toBe(true)
  expect(sameTeamFolder('Juvenil/2025-26/Verano/Ideas', 'Juvenil/2025-26/Verano')).toBe(true)
  expect(sameTeamFolder('Juvenil/2025-26', 'Juvenil/2025-26/Verano')).toBe(false)
  expect(sameTeamFolder('Plan', '')).toBe(false)
})

test.each([
  ['Juvenil', '2025-26', 'verano', ['2025-07-15', '2025-08-31']],
  ['Juvenil', '2025-26', 'Borrado', ['2025-07-01', '2026-06-30']],
  ['Juvenil', '2019-20', '', ['2019-07-01', '2020-06-30']],
  ['Juvenil', '', '', undefined],
  ['Nadie', '2025-26', '', undefined],
])('the folder %s › %s › %s limits the dates of its sessions to %j', async (team, ses, mes, range) => {
  await library.enter()
  expect(teamFolderDateRange({ team, ses, mes })).toEqual(range)
})

test('exercises are filed in folders named like those of their session', async () => {
  library.folder('Juvenil/2025-26/Verano')
  library.folder('juvenil', 'ex')
  library.exercise('Blocaje')
  await library.enter()
  await mirrorExerciseFolders(library.store, TREE, 'Juvenil/2025-26/Verano', ['Blocaje'])
  expect((await library.stored()).exerciseFolders).toHaveLength(3)
  expect(library.folderOf('ex', 'Blocaje')).toBe('juvenil/2025-26/Verano')
})
