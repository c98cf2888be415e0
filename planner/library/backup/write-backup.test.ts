import { beforeEach, expect, test, vi } from 'vitest'
import { exerciseStore } from '../../core/exercises/exercise-store.ts'
import { saveOrShareFile } from '../../shell/base/save-file.ts'
import { DAY, type MemoryLibrary, memoryLibrary, TREE } from '../filing/memory-library.ts'
import { downloadItemBackup } from './download-item.ts'
import { type BackupFile, backUpSelection, readProfileBackup } from './write-backup.ts'

vi.mock('../../shell/base/save-file.ts')

const OWN_LISTS = { cats: ['Manos'], mats: [], subs: { Manos: ['Altas'] }, matsF: [{ name: 'Saco' }] }

let library: MemoryLibrary

beforeEach(async () => {
  library = memoryLibrary()
  library.write('opts/lists', OWN_LISTS)
  library.session('A', 'Juvenil/2025-26', { fav: true }, { b1: { xid: 'X' }, b2: { xid: 'Tirado' } })
  library.session('B')
  library.session('Borrado', '', { delAt: Date.now() })
  library.place('A', 'Juvenil', DAY.autumn, { ts: '18:00' })
  library.exercise('X')
  library.exercise('Y')
  library.exercise('Tirado', '', { delAt: Date.now() })
  library.folder('Vacía', 'ex')
  await library.enter()
})

const contentOf = async ({ blob }: BackupFile) => JSON.parse(await blob.text())
const select = (tr: string, ex: string) =>
  backUpSelection(library.store, TREE, 'Ana', { tr: new Set(tr), ex: new Set(ex) })

test('a session’s backup has its days, folder and linked exercises, except those in the trash', async () => {
  expect(await contentOf(await select('A', ''))).toMatchObject({
    profile: 'Ana',
    trainings: [
      {
        id: 'A',
        meta: { fav: true, cal: [{ team: 'Juvenil', date: DAY.autumn, ts: '18:00' }] },
        blocks: [{ id: 'b1' }, { id: 'b2', data: { name: 'A b2', ord: 1 } }],
      },
    ],
    exercises: [{ id: 'X', ex: { name: 'X' }, exb: { text: 'Cómo se hace X' } }],
    lists: OWN_LISTS,
    teams: [
      { id: 'q1', n: 'Juvenil' },
      { id: 'q2', n: 'Cadete' },
    ],
    folders: {
      tr: [{ name: '2025-26', items: ['A'], path: ['Juvenil', '2025-26'], auto: 'season', team: 'Juvenil' }],
      ex: [],
    },
  })
})

test('no backup is made while the library is still being loaded', async () => {
  exerciseStore.setState({ exs: [], isUnread: 'arriving' })
  const file = select('A', '')
  exerciseStore.setState({ isUnread: false })
  await expect(file).rejects.toThrow()
  await select('A', '')
})

test('downloading a single session waits for the library', async () => {
  exerciseStore.setState({ exs: [], loaded: false })
  const app = { store: library.store, dataPath: () => TREE, prof: undefined, datap: undefined }
  vi.mocked(saveOrShareFile).mockResolvedValue('download')
  expect(await downloadItemBackup(app, 'tr', 'A')).toMatchObject({ ok: true })
})

test.each([
  ['AB', 'XY', 3],
  ['AB', 'Y', 3],
  ['AB', 'X', 1],
])('only a full backup has empty folders: %s + %s give %i folders', async (sessions, exercises, folders) => {
  expect(await select(sessions, exercises)).toMatchObject({ folders })
})

test("the backup before a wipe holds what the server has, not the device's copy", async () => {
  library.session('Nuevo', 'Plan')
  const file = await readProfileBackup(library.store, TREE, 'Ana')
  expect(file).toMatchObject({ sessions: 3, exercises: 2, folders: 4 })
  const { trainings, teams } = await contentOf(file)
  expect(trainings[0].meta.cal).toHaveLength(1)
  expect(teams).toHaveLength(2)
})

test.each(['saved', 'ex', 'cal', 'opts/lists', 'opts/equipos', 'saved/A/blocks', 'exb/X'])(
  'the backup before a wipe fails when the server has no answer for %s',
  async path => {
    await select('AB', 'XY')
    library.server.rule({ path: `${TREE}/${path}`, refuse: 'unavailable' })
    await expect(readProfileBackup(library.store, TREE, 'Ana')).rejects.toThrow()
  },
)

test.each([
  ['tr', 'A', 'download', true, 'Entrenamiento descargado con 1 ejercicio'],
  ['tr', 'B', 'share', true, 'Entrenamiento descargado con 0 ejercicios'],
  ['ex', 'X', 'download', true, 'Ejercicio descargado'],
  ['ex', 'X', 'cancelled', true, ''],
  ['ex', 'X', 'fail', false, 'No se pudo descargar.'],
  ['tr', 'Borrado', 'download', false, 'No se pudo descargar.'],
] as const)('downloading %s %s: "%s" gives ok %s, message "%s"', async (kind, id, answer, ok, msg) => {
  vi.mocked(saveOrShareFile).mockResolvedValue(answer)
  const app = { store: library.store, dataPath: () => TREE, prof: undefined, datap: undefined }
  expect(await downloadItemBackup(app, kind, id)).toEqual({ ok, msg })
})
