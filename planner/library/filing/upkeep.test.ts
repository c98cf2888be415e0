import { beforeEach, describe, expect, test, vi } from 'vitest'
import { goalKey } from '../../core/agenda/week-goals.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import { showTree } from '../../core/shown-tree.ts'
import { saveOwnTeamList, teamSync } from '../../core/teams/save-teams.ts'
import { serialQueue } from '../../core/teams/team-folders.ts'
import { normalizeOwnTeamList } from '../../core/teams/team-model.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { popUpkeepNote } from '../../shell/dialogs/toast.ts'
import { chainOfFolder } from './chains.ts'
import { CADETE, DAY, JUVENIL, type MemoryLibrary, memoryLibrary, TREE } from './memory-library.ts'
import { folderKey, pendingFolderRemovals, pendingTeamRemovals } from './removal-choices.ts'
import { applyClubTeamChanges, syncTeamFolders } from './upkeep.ts'

vi.mock('../../shell/dialogs/toast.ts')

const SEASON = 'Juvenil/2025-26'
const [SUMMER, WINTER] = JUVENIL.ms as [object, object]

let library: MemoryLibrary

beforeEach(() => {
  vi.mocked(popUpkeepNote).mockClear()
  library = memoryLibrary()
  library.session('V', `${SEASON}/Verano`)
  library.session('I', `${SEASON}/Invierno`)
  library.session('C', 'Cadete/2025-26')
  library.place('V', 'Juvenil', DAY.summer)
  library.place('C', 'Cadete', DAY.autumn)
  library.folder(SEASON, 'ex')
  library.write('opts/temporadas', { eq: { Juvenil: [{ t: '2024-25' }], Cadete: [{ t: '2023-24' }] } })
})

/** Saves a list of teams as the club's pages do, and returns what is stored once the folders are up to date. */
async function save(...teams: object[]) {
  const following: Promise<void>[] = []
  teamSync.sync = (...change) => {
    const done = serialQueue(() => applyClubTeamChanges(library.store, TREE, ...change))
    following.push(done)
    return done
  }
  await saveOwnTeamList(normalizeOwnTeamList({ gr: teams }))
  await Promise.all(following)
  return library.stored()
}

const toasts = () => vi.mocked(popUpkeepNote).mock.calls.map(([text]) => text)
const archived = () =>
  vi.waitFor(async () => {
    await library.store.flush()
    const teams = library.read('opts/temporadas')!.eq as Record<string, { t: string }[]>
    return Object.entries(teams)
      .map(([team, seasons]) => `${team} ${seasons.map(({ t }) => t)}`)
      .sort()
  })

/** Slots of the timetable: the last three are on a Wednesday, as is `DAY.autumn`. */
const [MONDAY, MORNING, AFTERNOON, NIGHT] = [
  [0, '18:00'],
  [2, '10:00'],
  [2, '18:00'],
  [2, '20:00'],
].map(([d, a]) => ({ d: [d], a, b: '', c: '', m: [] }))

test.each([
  ['loses another slot', 2, [MONDAY, MORNING, AFTERNOON], [MORNING, AFTERNOON], 1],
  ['gets a new first slot', undefined, [MONDAY, AFTERNOON], [AFTERNOON, MORNING], 0],
  ['gets a new last slot', undefined, [AFTERNOON], [NIGHT, AFTERNOON], undefined],
])('a session stays in the afternoon when the timetable %s', async (_, sj, before, after, slot) => {
  const team = { ...JUVENIL, ta: '2025-07-01', tb: '2026-06-30' }
  library.write('opts/equipos', { gr: [{ ...team, s: before }] })
  library.place('V', 'Juvenil', DAY.autumn, { sj })
  await library.enter()
  await save({ ...team, s: after })
  expect(library.read(`cal/V Juvenil ${DAY.autumn}`)?.sj).toBe(slot)
})

test('a sync makes the folders of current seasons, and removes empty ones whose parent is gone', async () => {
  library.write('opts/lists', {
    fold: {
      tr: [
        { id: 'a', name: 'Vacía', auto: 'season', parent: 'gone' },
        { id: 'b', name: 'Llena', auto: 'meso', parent: 'gone' },
      ],
    },
    fmap: { 'tr:V': 'b' },
  })
  await library.enter()
  await syncTeamFolders(library.store, TREE, visibleTeams())
  expect((await library.stored()).folders).toEqual([
    ...['Cadete', 'Cadete/2025-26', 'Juvenil', SEASON, `${SEASON}/Invierno`, `${SEASON}/Verano`],
    'Llena',
  ])
})

test('sessions stay in the folder of an unknown season, but not of one ending before their day', async () => {
  library.write('opts/temporadas', {})
  library.session('P', 'Juvenil/2024-25/Invierno')
  library.place('P', 'Juvenil', DAY.past)
  library.place('I', 'Juvenil', DAY.winter)
  await library.enter()
  const { sessions } = await save({ ...JUVENIL, ms: [SUMMER], tb: '2025-12-31' }, CADETE)
  expect(sessions).toEqual(expect.arrayContaining(['Juvenil/2024-25/Invierno: P', 'Juvenil: I']))
})

describe('renames', () => {
  test('a renamed team keeps its folders, days, archive and notes', async () => {
    const notes = ['Juvenil|2025-08-18', 'om|Juvenil|2025-08-01', 'dn|Juvenil|2025-08-20']
    for (const key of [...notes, 'Juvenil|2025-08-25', 'Cadete|2025-08-11'])
      library.write(`wk/${key}`, { goal: key })
    library.write('wk/Sub_19|2025-08-25', { goal: 'suyo' })
    await library.enter()
    const stored = await save({ ...JUVENIL, n: 'Sub.19' }, CADETE)

    expect(stored.sessions).toContain('Sub.19/2025-26/Verano: V')
    expect(stored.exerciseFolders).toEqual(['Sub.19', 'Sub.19/2025-26'])
    expect(stored.days).toContain(`Sub.19 ${DAY.summer} V`)
    expect(await archived()).toEqual(['Cadete 2023-24', 'Sub.19 2024-25'])
    expect(toasts()).toEqual(['Carpetas de equipo actualizadas con los cambios de Club'])
    for (const key of notes)
      expect(library.read(`wk/${key.replace('Juvenil', 'Sub_19')}`)).toEqual({ goal: key })
    expect(library.read('wk/Sub_19|2025-08-25')).toEqual({ goal: 'suyo\nJuvenil|2025-08-25' })
    expect(library.ids('wk')).toHaveLength(5)
  })

  test.each([
    ['Cadete', 'Infantil'],
    ['Cadete', 'Juvenil'],
  ])('teams that become %s and %s in one save stay apart', async (first, second) => {
    await library.enter()
    const stored = await save({ ...JUVENIL, n: first }, { ...CADETE, n: second })
    expect(stored.sessions).toEqual([
      `${first}/2025-26/Invierno: I`,
      `${first}/2025-26/Verano: V`,
      `${second}/2025-26: C`,
    ])
    expect(stored.days).toEqual([`${first} ${DAY.summer} V`, `${second} ${DAY.autumn} C`])
    expect(await archived()).toEqual([`${first} 2024-25`, `${second} 2023-24`])
  })

  test.each([
    [
      'one mesocycle takes the name of another, which is renamed, too',
      {
        ms: [
          { ...SUMMER, n: 'Invierno' },
          { ...WINTER, n: 'Final' },
        ],
      },
      ['2025-26/Final: I', '2025-26/Invierno: V'],
    ],
    [
      "a mesocycle takes a deleted one's name",
      { ms: [{ ...SUMMER, n: 'Invierno' }] },
      ['2025-26/Invierno: V', '2025-26: I'],
    ],
    [
      'a season is relabelled',
      { t: '2026-27', ta: '2025-07-01' },
      ['2026-27/Invierno: I', '2026-27/Verano: V'],
    ],
    ['a new season begins', { t: '2026-27', ms: [] }, ['2025-26/Invierno: I', '2025-26/Verano: V']],
  ])('each session is in its right folder when %s', async (_, change, sessions) => {
    library.server.documents.delete(`${TREE}/cal/V Juvenil ${DAY.summer}`)
    await library.enter()
    const stored = await save({ ...JUVENIL, ...change }, CADETE)
    expect(stored.sessions.slice(1)).toEqual(sessions.map(line => `Juvenil/${line}`))
  })

  test('a season archive that cannot be changed is reported, after the rest is renamed', async () => {
    library.server.rule({ path: `${TREE}/opts/temporadas`, refuse: 'permission-denied' })
    await library.enter()
    await expect(save({ ...JUVENIL, n: 'Sub-19' }, CADETE)).rejects.toThrow(OFFLINE_NO_DATA_MSG)
    expect((await library.stored()).days).toContain(`Sub-19 ${DAY.summer} V`)
  })
})

describe('removals', () => {
  test('a message tells of a session that could not be trashed with its team', async () => {
    await library.enter()
    const { writeDocs } = library.store
    vi.spyOn(library.store, 'writeDocs').mockImplementation(async writes => {
      if (writes.some(([path]) => path.endsWith('/saved/I'))) throw new Error('No')
      await writeDocs(writes)
    })
    pendingTeamRemovals.set('Juvenil', 'all')
    await save(CADETE)
    expect(toasts().at(-1)).toMatch(/1 entrenamiento no se pudo enviar a la papelera\.$/)
  })

  test.each([
    ['days', [': I', ': V'], 0, '1 día y 4 carpetas eliminados; los entrenamientos quedan sueltos.'],
    ['all', ['trash: I', 'trash: V'], 0, '1 día y 4 carpetas eliminados, entrenamientos a la papelera.'],
    [
      'keep',
      [`${SEASON}/Invierno: I`, `${SEASON}/Verano: V`],
      4,
      '1 día eliminados; 4 carpetas se quedan como carpetas normales.',
    ],
  ] as const)('choice "%s" decides what a removed team leaves', async (choice, sessions, folders, toast) => {
    await library.enter()
    pendingTeamRemovals.set('Juvenil', choice)
    const stored = await save(CADETE)
    expect(stored.sessions).toEqual(['Cadete/2025-26: C', ...sessions].sort())
    expect(stored.days).toEqual([`Cadete ${DAY.autumn} C`])
    expect(stored.folders).toHaveLength(2 + folders)
    expect(chainOfFolder(SEASON)).toBeUndefined()
    expect(stored.exerciseFolders).toEqual(['Juvenil', SEASON])
    expect(JSON.stringify(library.read('opts/lists'))).not.toContain('"team":"Juvenil"')
    expect(await archived()).toEqual(['Cadete 2023-24'])
    expect(toasts()).toEqual([`Equipo «Juvenil» quitado: ${toast}`])
  })

  test('a removed team loses the days that are stored as its own, not those on the screen', async () => {
    await library.enter()
    library.write(`cal/V Juvenil ${DAY.summer}`, { tid: 'V', team: 'Cadete', date: DAY.summer })
    library.place('I', 'Juvenil', DAY.winter)
    pendingTeamRemovals.set('Juvenil', 'days')
    expect((await save(CADETE)).days).toEqual([`Cadete ${DAY.summer} V`, `Cadete ${DAY.autumn} C`])
  })

  test("a team that takes a removed one's name keeps only what is its own", async () => {
    library.write(`wk/${goalKey('Juvenil', '2025-08-18')}`, { goal: 'Blocaje' })
    await library.enter()
    pendingTeamRemovals.set('Juvenil', 'all')
    expect(await save({ ...CADETE, n: 'Juvenil' })).toMatchObject({
      sessions: [`${SEASON}: C`, 'trash: I', 'trash: V'],
      days: [`Juvenil ${DAY.autumn} C`],
    })
    expect(await archived()).toEqual(['Juvenil 2023-24'])
    expect(library.ids('wk')).toEqual([])
  })

  test('a removed team leaves its folders to one whose name differs only by an accent', async () => {
    library.write('opts/equipos', { gr: [JUVENIL, { ...JUVENIL, id: 'q3', n: 'Júvenil' }] })
    await library.enter()
    const { sessions } = await library.stored()
    pendingTeamRemovals.set('Júvenil', 'all')
    expect((await save(JUVENIL)).sessions).toEqual(sessions)
  })

  test.each([
    ['keep', [`${SEASON}/Mías: M`, `${SEASON}: V`], ': 2 entrenamientos se conservan en «2025-26».'],
    [
      'all',
      [`${SEASON}: V`, 'trash: M'],
      ' con 1 entrenamiento (en la papelera): 1 entrenamiento se conserva en «2025-26».',
    ],
  ] as const)('choice "%s" decides what a removed mesocycle leaves', async (choice, sessions, toast) => {
    library.session('M', `${SEASON}/Verano/Mías`)
    await library.enter()
    pendingFolderRemovals.set(folderKey('Juvenil', '2025-26', 'Verano'), choice)
    const stored = await save({ ...JUVENIL, ms: [WINTER] }, CADETE)
    expect(stored.sessions.slice(2)).toEqual(sessions)
    expect(stored.folders).not.toContain(`${SEASON}/Verano`)
    expect(toasts()).toEqual([`Carpeta «Verano» quitada${toast}`])
  })

  test('a mesocycle that is removed and added again gets its folder back with its sessions', async () => {
    library.session('M', `${SEASON}/Verano/Mías`)
    library.session('S', `${SEASON}/Verano`)
    await library.enter()
    const { sessions } = await library.stored()
    await save({ ...JUVENIL, ms: [WINTER] }, CADETE)
    expect((await save(JUVENIL, CADETE)).sessions).toEqual(sessions)
  })

  test('a hidden team loses nothing', async () => {
    await library.enter()
    const before = await library.stored()
    expect(await save({ ...JUVENIL, hid: true }, CADETE)).toEqual(before)
  })

  test('nothing is deleted when the list of teams could not be saved', async () => {
    await library.enter()
    const before = await library.stored()
    pendingTeamRemovals.set('Cadete', 'all')
    pendingFolderRemovals.set(folderKey('Juvenil', '2025-26', 'Verano'), 'all')
    library.server.rule({ path: `${TREE}/opts/equipos`, delay: 5, refuse: 'permission-denied' })
    expect(await save({ ...JUVENIL, ms: [WINTER] })).toEqual(before)
    expect(pendingTeamRemovals.size + pendingFolderRemovals.size).toBe(0)
  })

  test('choices for removals are forgotten when another profile is opened', async () => {
    await library.enter()
    pendingTeamRemovals.set('Cadete', 'all')
    pendingFolderRemovals.set(folderKey('Juvenil', '2025-26', 'Verano'), 'all')
    showTree('data/users/u1/a_u1_pf_luis')
    expect(pendingTeamRemovals.size + pendingFolderRemovals.size).toBe(0)
  })
})
