import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import { CADETE, DAY, JUVENIL, type MemoryLibrary, memoryLibrary, TREE } from './memory-library.ts'
import { migratePlacedSessions } from './migration.ts'
import { reconcileTeamPlacements } from './placements.ts'
import { syncTeamFolders } from './upkeep.ts'

let library: MemoryLibrary

beforeEach(() => {
  library = memoryLibrary()
  vi.stubGlobal('localStorage', library.server.device().storage)
})
afterEach(() => vi.unstubAllGlobals())

const migrate = () => migratePlacedSessions(library.store, TREE, visibleTeams())
const isMarked = () => localStorage.getItem(`velmar-fijos-v1-${TREE}`) === '1'
const refuse = (path: string) => library.server.rule({ path: `${TREE}/${path}`, refuse: 'permission-denied' })

describe("filing sessions by their days' dates", () => {
  const SEASON = 'Juvenil/2025-26'

  test.each([
    [
      'a session moves if none of its days belongs in its folder',
      SEASON,
      [DAY.summer, '2025-08-21'],
      [`${SEASON}/Verano: A`],
    ],
    [
      'two of three days belong in another folder, and share a copy there',
      SEASON,
      [DAY.autumn, DAY.summer, '2025-08-21'],
      [`${SEASON}/Verano: A - Juvenil`, `${SEASON}: A`],
    ],
    [
      'a session stays in a folder that the coach has made',
      `${SEASON}/Verano/Mías`,
      [DAY.winter],
      [`${SEASON}/Verano/Mías: A`],
    ],
    ["a session stays in another team's folder", 'Cadete', [DAY.winter], ['Cadete: A']],
  ])('%s', async (_, folder, dates, sessions) => {
    library.session('A', folder)
    for (const date of dates) library.place('A', 'Juvenil', date)
    await library.enter()
    await reconcileTeamPlacements(library.store, TREE)
    expect((await library.stored()).sessions).toEqual(sessions)
  })

  test('a copy that is moved into the folder of its original keeps its day', async () => {
    library.session('A', `${SEASON}/Verano`, {}, { b1: { name: 'Rondo' } })
    library.session('Copia', SEASON, { tcopy: 'A|Juvenil' }, { b1: { name: 'Rondo' } })
    library.place('A', 'Juvenil', '2025-08-21')
    library.place('Copia', 'Juvenil', DAY.summer)
    await library.enter()
    await reconcileTeamPlacements(library.store, TREE)
    const { sessions, days } = await library.stored()
    expect(sessions).toEqual([`${SEASON}/Verano: A`, `${SEASON}/Verano: Copia`])
    expect(days).toEqual([`Juvenil ${DAY.summer} Copia`, 'Juvenil 2025-08-21 A'])
  })

  test('sessions stay in their folders when another device has begun a new season', async () => {
    library.session('A', SEASON)
    library.session('B', 'Juvenil/2026-27')
    library.place('A', 'Juvenil', DAY.autumn)
    library.place('B', 'Juvenil', '2026-10-01')
    await library.enter()
    library.write('opts/temporadas', { eq: { Juvenil: [{ t: '2025-26' }] } })
    library.write('opts/equipos', { gr: [{ ...JUVENIL, t: '2026-27', ms: [] }, CADETE] })
    // While the server can't be reached, the device knows only the teams from before the new season.
    const reconnect = library.server.rule({ only: 'read', refuse: 'unavailable' })
    await reconcileTeamPlacements(library.store, TREE)
    reconnect()
    await reconcileTeamPlacements(library.store, TREE)
    expect(await library.writes()).toEqual([])
  })

  test('nothing moves while past seasons are unknown', async () => {
    library.write('opts/temporadas', { eq: { Juvenil: [{ t: '2024-25' }] } })
    library.session('A', 'Juvenil/2024-25')
    library.place('A', 'Juvenil', DAY.past)
    refuse('opts/temporadas')
    await library.enter()
    await reconcileTeamPlacements(library.store, TREE)
    await migrate()
    expect([await library.writes(), isMarked()]).toEqual([[], false])
  })
})

describe('the migration', () => {
  beforeEach(() => {
    library.session('Doble', '', { team: 'Juvenil', date: DAY.summer })
    // Earlier versions kept the blank that a phone's keyboard puts behind a word.
    library.place('Doble', 'Cadete ', DAY.autumn)
    library.place('Doble', 'Juvenil', DAY.summer)
    library.session('Suelto', '', { team: 'Juvenil', mes: 'Verano' })
  })

  async function expectMigrated() {
    expect(await library.stored()).toMatchObject({
      sessions: [': Suelto', 'Cadete/2025-26: Doble', 'Juvenil/2025-26/Verano: Doble - Juvenil'],
      days: [`Cadete  ${DAY.autumn} Doble`, `Juvenil ${DAY.summer} Doble - Juvenil`],
    })
    expect(library.read('saved/Suelto')).toMatchObject({ team: '', mes: '' })
    expect(library.read('saved/Doble')).toMatchObject({ team: 'Juvenil' })
    expect(isMarked()).toBe(true)
  }

  test("files sessions on teams' days, and removes team and date from the others, only once", async () => {
    await library.enter()
    await migrate()
    await expectMigrated()
    library.server.log.length = 0
    await migrate()
    expect(library.server.log).toEqual([])
  })

  test('does nothing until the days have been read from the server', async () => {
    const lift = refuse('cal')
    await library.enter()
    await migrate()
    expect([await library.writes(), isMarked()]).toEqual([[], false])
    lift()
    await migrate()
    await expectMigrated()
  })

  test('leaves everything to the next call if a team has been renamed meanwhile', async () => {
    await library.enter()
    const before = visibleTeams().map(team => ({ ...team, n: `${team.n} B` }))
    await migratePlacedSessions(library.store, TREE, before)
    expect([await library.writes(), isMarked()]).toEqual([[], false])
  })

  test('waits until the days of a renamed team have its new name', async () => {
    library.write('opts/equipos', { gr: [{ ...JUVENIL, n: 'Juvenil B' }, CADETE] })
    library.write('opts/eqn_juvenil', { id: JUVENIL.id, t: JUVENIL.t })
    await library.enter()
    // The device that has renamed the team may still be renaming its days.
    await migrate()
    expect([await library.writes(), isMarked()]).toEqual([[], false])
    await migrate()
    expect((await library.stored()).sessions).toContain('Juvenil B/2025-26/Verano: Doble - Juvenil B')
    expect(isMarked()).toBe(true)
  })

  test('does not keep a save waiting while a new device downloads its sessions', async () => {
    await library.enter()
    library.server.rule({ path: `${TREE}/saved`, only: 'read', delay: 100 })
    const migrating = Promise.all([migrate(), migrate()])
    await queueForTree(library.store, TREE, async () => {})
    expect(isMarked()).toBe(false)
    await migrating
    await expectMigrated()
  })
})

test.each([
  ['from before the teams had folders', '', migrate],
  ['in a new mesocycle', 'Juvenil/2025-26', () => reconcileTeamPlacements(library.store, TREE)],
])('many sessions %s are filed in a few writes', async (_, folder, file) => {
  for (let i = 0; i < 20; i++) {
    library.session(`S${i}`, folder)
    library.place(`S${i}`, 'Juvenil', DAY.summer)
  }
  await library.enter()
  await file()
  expect((await library.writes()).length).toBeLessThan(5)
  expect(library.folderOf('tr', 'S19')).toBe('Juvenil/2025-26/Verano')
})

test('a session with one day is never copied, even while another new device files sessions', async () => {
  for (const name of ['Doble', 'Simple']) {
    library.session(name)
    library.place(name, 'Juvenil', DAY.summer)
  }
  library.place('Doble', 'Cadete', DAY.autumn)
  const { followers } = library.server
  /** Once the sessions are filed, replaces all folders with none, as another new device may do. */
  const replaceFolders = () => {
    if (!library.folderOf('tr', 'Simple')) return
    followers.delete(replaceFolders)
    library.write('opts/lists', {})
  }
  followers.add(replaceFolders)
  await library.enter()
  await migrate()
  expect((await library.stored()).days).toContain(`Juvenil ${DAY.summer} Simple`)
})

test('a start with nothing to file writes nothing, and reads each list twice at most', async () => {
  library = memoryLibrary([CADETE])
  library.session('A', 'Cadete/2025-26')
  library.place('A', 'Cadete', DAY.autumn)
  await library.enter()
  await syncTeamFolders(library.store, TREE, visibleTeams())
  await migrate()
  expect([await library.writes(), isMarked()]).toEqual([[], true])
  for (const list of ['saved', 'ex', 'cal']) expect(library.server.reads(`${TREE}/${list}`)).toBeLessThan(3)
})
