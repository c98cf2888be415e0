import { beforeEach, describe, expect, test } from 'vitest'
import { sleep } from '../../core/base/pace.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { setTeamHidden } from '../../core/teams/save-teams.ts'
import { bindTeamStore, openTeamStore, readTeamStore, resetTeamStore } from '../../core/teams/team-store.ts'
import {
  archivedSeasonsOf,
  archiveSeason,
  deleteArchivedSeason,
  forgetSeasonArchive,
  loadSeasonArchive,
  markSeasonEndHandled,
  normalizeSeasonArchive,
  orphanArchiveTeams,
  removeArchiveTeam,
  renameArchiveTeams,
  resetSeasonArchive,
  seasonArchive,
  seasonEndHandled,
} from './season-archive.ts'

const TREE = 'data/users/u1/a_u1_plan'
const DOCUMENT = `${TREE}/opts/temporadas`

let server: MemoryServer

beforeEach(() => {
  server = new MemoryServer()
  resetSeasonArchive()
  resetTeamStore()
})

const season = (t: string) => ({ t })
const labels = (team: string) => archivedSeasonsOf(team).map(({ t }) => t)
const stored = () => server.read(DOCUMENT) as never as Record<'eq' | 'av', Record<string, unknown>>

/** A profile with the team "Juvenil" in the season 2025-26, and this archive. */
async function enter(archive?: object, device = server.device()) {
  if (archive) server.write(DOCUMENT, archive)
  server.write(`${TREE}/opts/equipos`, { gr: [{ id: 'q1', n: 'Juvenil', t: '2025-26' }] })
  bindTeamStore(device.store)
  openTeamStore({ dk: 'u1', base: TREE, root: true, actorAdmin: true, canWrite: true })
  await readTeamStore()
  await loadSeasonArchive(device.store, TREE)
  return device
}

test('a stored archive has each season once, at most fifteen, and no empty entries', () => {
  const seasons = Array.from({ length: 20 }, (_, i) =>
    season(`${2000 + i}-${String(i + 1).padStart(2, '0')}`),
  )
  const { eq, av } = normalizeSeasonArchive({
    eq: { A: [season('2001-02'), season('2001-02'), 5], B: 'x', C: seasons },
    av: { A: '2024-25', B: '' },
  })
  expect([...eq].map(([name, list]) => `${name} ${list.length}`)).toEqual(['A 2', 'C 15'])
  expect([...av]).toEqual([['A', '2024-25']])
})

test('a season goes into the archive once', async () => {
  await enter({ eq: { 'JUVENIL ': [season('2023-24')] } })
  expect(archiveSeason('Juvenil')).toBe('')
  await sleep(0)
  expect(stored().eq).toMatchObject({ 'JUVENIL ': [{ t: '2025-26', ta: '2025-07-01' }, { t: '2023-24' }] })
  // 2025-26 is still the team's current season, so it isn't listed among the past ones.
  expect(labels('juvenil')).toEqual(['2023-24'])

  const writes = server.log.length
  expect(archiveSeason('Juvenil')).toBe('')
  expect(server.log).toHaveLength(writes)
  expect(deleteArchivedSeason('Juvenil', '2025-26')).toBe('')
  expect(deleteArchivedSeason('Juvenil', '2023-24')).toBe('')
  await sleep(0)
  expect(stored().eq).toEqual({})
})

describe('archiving a season when the archive already has one with the same label', () => {
  const cycle = (id: string, n: string) => ({ id, n, a: '2025-09-01', b: '2025-09-30' })
  const slot = { d: [1], a: '18:00', b: '19:00' }
  const archived = { t: '2025-26', ta: '2025-07-01', tb: '2026-06-30' }
  const team = { ...archived, id: 'q1', n: 'Juvenil' }

  test.each<[string, object, object, boolean]>([
    [
      'replaces an earlier copy that ends later',
      { ms: [cycle('ma', 'Otoño')] },
      { tb: '2026-06-23', ms: [cycle('ma', 'Otoño')] },
      true,
    ],
    [
      'replaces an earlier copy that lacks a mesocycle',
      { ms: [cycle('ma', 'Otoño')] },
      { ms: [cycle('ma', 'Otoño'), cycle('mb', 'B')] },
      true,
    ],
    ['replaces an earlier copy without mesocycles', { s: [slot] }, { tb: '2026-06-23', s: [slot] }, true],
    [
      'keeps a different season',
      { ms: [cycle('ma', 'Otoño')] },
      { tb: '2026-06-23', ms: [cycle('mb', 'Otoño')] },
      false,
    ],
    [
      'keeps a different season that was archived before mesocycles had ids',
      { ms: [cycle('m0', 'Otoño')] },
      { tb: '2026-06-23', ms: [cycle('m0', 'Pretemporada')] },
      false,
    ],
    ['keeps a different season without mesocycles', { s: [slot] }, { tb: '2026-06-23' }, false],
    ['keeps a different season with the same dates', { s: [slot] }, { ms: [cycle('mb', 'Otoño')] }, false],
  ])('%s', async (_, before, now, isReplaced) => {
    await enter({ eq: { Juvenil: [{ ...archived, ...before, cerrada: 1 }, season('2023-24')] } })
    server.write(`${TREE}/opts/equipos`, { gr: [{ ...team, ...now }] })
    await readTeamStore()
    if (isReplaced) expect(labels('Juvenil')).toEqual(['2023-24'])
    archiveSeason('Juvenil')
    await sleep(0)
    expect(stored().eq).toMatchObject({
      Juvenil: [{ ...archived, ...(isReplaced ? now : before) }, { t: '2023-24' }],
    })
  })
})

test('what another device has archived meanwhile stays', async () => {
  await enter({ eq: {} })
  server.write(DOCUMENT, { eq: { Cadete: [season('2024-25')] }, av: {} })
  expect(archiveSeason('Juvenil')).toBe('')
  await sleep(0)
  expect(Object.keys(stored().eq).sort()).toEqual(['Cadete', 'Juvenil'])
})

test('a season that another device has archived meanwhile is not overwritten', async () => {
  const cycles = ['ma', 'mb'].map(id => ({ id, n: id, a: '2025-09-01', b: '2025-09-30' }))
  await enter({ eq: {} })
  server.write(`${TREE}/opts/equipos`, {
    gr: [{ id: 'q1', n: 'Juvenil', t: '2025-26', ms: cycles.slice(1) }],
  })
  await readTeamStore()
  const eq = { Juvenil: [{ t: '2025-26', ms: cycles, cerrada: 1 }] }
  server.write(DOCUMENT, { eq, av: {} })
  expect(archiveSeason('Juvenil')).toBe('')
  await sleep(0)
  expect(stored().eq).toMatchObject(eq)
})

describe('archiving a season is refused', () => {
  const fifteen = Array.from({ length: 15 }, (_, i) =>
    season(`${1990 + i}-${String((91 + i) % 100).padStart(2, '0')}`),
  )
  test.each([
    ['Nadie', {}, 'No se encuentra el equipo.'],
    ['Juvenil', { Juvenil: fifteen }, 'Un equipo puede tener hasta 15 temporadas anteriores.'],
    [
      'Juvenil',
      { Juvenil: [{ t: '2025-26', ta: '2025-08-01' }] },
      'Este equipo ya tiene archivada una temporada «2025-26».',
    ],
  ])('for %s: $2', async (team, eq, message) => {
    await enter({ eq })
    expect(archiveSeason(team)).toBe(message)
  })
})

test('nothing is written over an archive that could not be read', async () => {
  const device = server.device()
  const lift = server.rule({ path: DOCUMENT, refuse: 'internal' })
  await enter({ eq: { Juvenil: [season('2023-24')] } }, device)
  expect(seasonEndHandled('Juvenil', '2025-26')).toBe(true)
  expect(markSeasonEndHandled('Juvenil', '2025-26')).toBe(OFFLINE_NO_DATA_MSG)
  expect(stored().eq).toHaveProperty('Juvenil')

  // Each refused change reads the archive again.
  await sleep(0)
  lift()
  markSeasonEndHandled('Juvenil', '2025-26')
  await sleep(0)
  expect(labels('Juvenil')).toEqual(['2023-24'])
  expect(seasonEndHandled('Juvenil', '2025-26')).toBe(false)
  expect(markSeasonEndHandled('Juvenil', '2025-26')).toBe('')
  await sleep(0)
  expect(stored()).toMatchObject({ eq: { Juvenil: [{}] }, av: { Juvenil: '2025-26' } })
  expect(seasonEndHandled('juvenil', '2025-26')).toBe(true)
})

describe('a team’s seasons', () => {
  const archive = {
    eq: { Antes: [season('2023-24'), season('2022-23')], Juvenil: [season('2023-24'), season('2021-22')] },
    av: { Antes: '2023-24' },
  }

  test('are listed under its new name after a renaming', async () => {
    await enter(archive)
    expect(orphanArchiveTeams()).toEqual(['Antes'])
    expect(renameArchiveTeams(new Map([['antes', 'Juvenil']]))).toBe('')
    expect(labels('Juvenil')).toEqual(['2023-24', '2022-23', '2021-22'])
    expect(seasonEndHandled('Juvenil', '2023-24')).toBe(true)
    expect(orphanArchiveTeams()).toEqual([])
  })

  test('are not offered to other teams while it is switched off', async () => {
    await enter(archive)
    expect(await setTeamHidden('q1', true)).toBe('')
    expect(orphanArchiveTeams()).toEqual(['Antes'])
  })

  test('stay when only the spelling changes', async () => {
    await enter(archive)
    expect(renameArchiveTeams(new Map([['Juvenil', 'JUVENIL']]))).toBe('')
    expect(labels('Juvenil')).toHaveLength(2)
  })

  test('are deleted with it', async () => {
    await enter(archive)
    removeArchiveTeam('ANTES')
    await sleep(0)
    expect(stored()).toMatchObject({ eq: { Juvenil: [{}, {}] }, av: {} })
    expect(stored().eq).not.toHaveProperty('Antes')
  })
})

test('each profile has its own archive, which shows at once when it is opened again', async () => {
  const { store } = await enter({ eq: { Juvenil: [season('2023-24')] } })
  await loadSeasonArchive(store, '')
  expect(labels('Juvenil')).toEqual([])
  const again = loadSeasonArchive(store, TREE)
  expect(labels('Juvenil')).toEqual(['2023-24'])
  await again
  forgetSeasonArchive('u1')
  expect(seasonArchive.getState()).toMatchObject({ tree: '', loaded: false })
})
