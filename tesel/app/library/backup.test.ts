import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { markVersion } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { uiStore } from '../../model/ui-store.ts'
import { shareFile } from '../bridge/files.ts'
import { exportBackup, restoreBackup } from './backup.ts'
import { boardPhases } from './phases.ts'
import { drawnLibrary, saveBoard } from './save-board.ts'

// Drawing on the stage and sharing need a real page.
vi.mock('../../editor/commands/open-board.ts', () => ({
  openBoard: (board: Board) => {
    boardContext.board = deepClone(board)
    session.dirty = false
  },
}))
vi.mock('../bridge/files.ts', () => ({ shareFile: vi.fn(async () => 'noshare') }))
vi.stubGlobal('document', { hidden: false, addEventListener() {} })

const toast = () => uiStore.getState().toastMsg
const file = (backup: unknown) => new Blob([typeof backup === 'string' ? backup : JSON.stringify(backup)])
const restore = (backup: object) => restoreBackup(file({ app: 'velmar-tesel', boards: [], ...backup }))
const stored = async (id: string) => (await boardStore.all()).find(board => board.id === id)

beforeEach(async () => {
  await boardStore.open()
  for (const { id } of await boardStore.all()) await boardStore.del(id)
  session.saved = new Map([board('a', { folder: 'f' }), board('b')].map(board => [board.id, board]))
  session.folders = [{ id: 'f', name: 'F', created: 1 }]
  session.profile = { ...session.profile, name: '', club: '', crest: '', lastBackup: undefined }
  session.dirty = false
  boardContext.board = board('abierta')
  uiStore.setState({ toastMsg: '' })
})

test('a backup of some boards has every folder and the profile, and can be restored', async () => {
  session.profile.name = 'Marta'
  expect(await exportBackup([session.saved.get('a')!])).toBe(true)
  expect([toast(), session.profile.lastBackup]).toEqual(['Copia guardada · 1 pizarra', expect.any(Number)])
  const [written, name] = vi.mocked(shareFile).mock.lastCall!
  expect(name).toMatch(/^velmar-tesel-copia-\d{4}-\d\d-\d\d\.json$/)
  expect(JSON.parse(await written.text())).toMatchObject({
    app: 'velmar-tesel',
    version: 2,
    profile: { name: 'Marta' },
    folders: [{ id: 'f' }],
    boards: [{ id: 'a' }],
  })

  session.saved.clear()
  session.folders = []
  session.profile.name = ''
  for (let times = 1; times <= 2; times++) {
    await restoreBackup(written)
    expect([toast(), session.folders.length, session.profile.name]).toEqual([
      'Copia restaurada: 1 pizarra',
      1,
      'Marta',
    ])
  }
  expect(await stored('a')).toMatchObject({ folder: 'f' })
})

test('if the coach closes the share sheet without sharing, this doesn’t count as a backup', async () => {
  vi.mocked(shareFile).mockResolvedValueOnce('cancel')
  expect([await exportBackup([]), toast(), session.profile.lastBackup]).toEqual([false, '', undefined])
})

test.each(['no es JSON', 'null', { app: 'otra', boards: [] }, { app: 'velmar-tesel' }])(
  'a file with %j is refused',
  async backup => {
    await restoreBackup(file(backup))
    expect([toast(), session.saved.size]).toEqual(['Ese archivo no es una copia de VELMAR Tesel.', 2])
  },
)

test('only the valid folders, boards and preferences of a file are restored', async () => {
  session.saved.clear()
  await restore({
    folders: [
      { id: 'f', name: 'Otra' },
      { id: 'g', name: 7, color: 'red"><script>', parent: 'no vale' },
      { id: 'h', color: '#4FC3F0', parent: 'g' },
      { id: 'no vale' },
      null,
    ],
    boards: [board('a', { title: 'Del archivo' }), board('dos palabras'), board(''), 4],
    profile: {
      name: 'x'.repeat(90),
      crest: 'https://ejemplo.es/escudo.png',
      crestOrig: 'data:image/png;base64,AA',
      lastBackup: 'ayer',
      exportBg: 'azul',
      exportZoom: true,
      other: 1,
    },
  })
  expect(toast()).toBe('Copia restaurada: 2 pizarras')
  expect([...session.saved.values()].map(({ title }) => title)).toEqual(['Del archivo', 'dos palabras'])
  expect(session.folders).toEqual([
    { id: 'f', name: 'F', created: 1 },
    { id: 'g', name: '7', created: expect.any(Number) },
    { id: 'h', name: 'Carpeta', created: expect.any(Number), color: '#4FC3F0', parent: 'g' },
  ])
  const { name, crest, crestOrig, lastBackup, exportBg, exportZoom } = session.profile
  expect([name.length, crest, crestOrig, lastBackup, exportBg, exportZoom]).toEqual([
    80,
    '',
    'data:image/png;base64,AA',
    undefined,
    'dark',
    true,
  ])
  expect(session.profile).not.toHaveProperty('other')
})

test('the profile in a file is taken over only if this device has no name or club yet', async () => {
  const backup = { profile: { name: 'Otra', exportZoom: false, lastBackup: 5 } }
  session.profile.club = 'Robledal'
  await restore(backup)
  expect(session.profile.name).toBe('')
  session.profile.club = ''
  await restore(backup)
  expect([session.profile.name, session.profile.lastBackup]).toEqual(['Otra', undefined])
})

test('a full device is reported; boards are only replaced if there is room for their copies', async () => {
  const put = vi.spyOn(boardStore, 'put').mockResolvedValueOnce(false)
  await restore({ boards: [board('c'), board('d')] })
  expect(toast()).toMatch(/^No se pudo guardar: no hay espacio/)

  uiStore.setState({ toastMsg: '' })
  put.mockResolvedValueOnce(false)
  const before = new Map(session.saved)
  await restore({ folders: [{ id: 'g' }], boards: [board('a', { updated: 2, legend: false }), board('e')] })
  expect(toast()).toMatch(/^No se pudo guardar: no hay espacio/)
  expect([session.saved, session.folders.length]).toEqual([before, 1])
})

/** The library's boards by title. In these tests, a board has a legend in its first version, and none in later ones. */
const drawings = () =>
  [...session.saved.values()].map(({ title, legend }) => `${title}: ${legend ? 'first' : 'later'}`).sort()

/** Returns a later version of a board, as if somebody had drawn on it. */
function drawOn(own: Board): Board {
  const next = { ...deepClone(own), legend: false }
  markVersion(next)
  return next
}

test('a restore replaces boards; those with work that the file lacks are copied first, but only once', async () => {
  const [a, b] = [...session.saved.values()] as [Board, Board]
  await restore({ boards: [drawOn(a)] })
  expect(drawings()).toEqual(['a: later', 'b: first'])
  for (let times = 1; times <= 2; times++) {
    await restore({ boards: [a, board('b', { updated: 2, legend: false })] })
    expect(toast()).toBe('Copia restaurada: 2 pizarras')
    expect(drawings()).toEqual(['a (copia): later', 'a: first', 'b (copia): first', 'b: later'])
  }
  // As if the restore had been interrupted before it replaced this board. Repeating it makes no second copy.
  session.saved.set('b', b)
  await restore({ boards: [board('b', { updated: 2, legend: false })] })
  expect(drawings()).toHaveLength(4)
})

test('what another window saves during a restore is copied, too', async () => {
  const put = boardStore.put
  vi.spyOn(boardStore, 'put').mockImplementationOnce(copy => {
    session.saved.set('b', board('b', { updated: 3, title: 'Mientras tanto' }))
    return put(copy)
  })
  await restore({ boards: ['a', 'b'].map(id => board(id, { updated: 2, legend: false })) })
  expect(drawings()).toEqual([
    'Mientras tanto (copia): first',
    'a (copia): first',
    'a: later',
    'b (copia): first',
    'b: later',
  ])
})

test('deleted examples and phases come back, and the phases of an exercise stay together', async () => {
  const phases = [1, 2, 3].map(exN => board(`f${exN}`, { ex: 'e', exN }))
  session.saved = new Map([board('x', { example: true }), ...phases].map(board => [board.id, board]))
  const file = { boards: deepClone([...session.saved.values()]) }
  session.saved = new Map(phases.slice(0, 2).map(phase => [phase.id, drawOn(phase)]))
  await restore(file)
  const exercise = (title: string) =>
    boardPhases([...session.saved.values()].find(own => own.title === title)!)
  expect(session.saved.get('x')!.example).toBe(true)
  expect(exercise('f1').map(({ id }) => id)).toEqual(['f1', 'f2', 'f3'])
  expect(exercise('f1 (copia)').map(({ title }) => title)).toEqual(['f1 (copia)', 'f2 (copia)'])

  // Restores a file from before the board had phases.
  await restore({ boards: [board('f1')] })
  expect(exercise('f1')).toHaveLength(3)
})

test('an example is replaced without a copy, unless somebody has drawn on it', async () => {
  session.saved = new Map(['x', 'y'].map(id => [id, board(id, { example: id === 'x' })]))
  await restore({ boards: ['x', 'y'].map(id => board(id, { example: true, updated: 2, legend: false })) })
  expect(drawings()).toEqual(['x: later', 'y (copia): first', 'y: later'])
})

test('a backup contains the unsaved changes of the open board, though the library doesn’t', async () => {
  await restore({ boards: [board('abierta', { example: true })] })
  for (const own of [boardContext.board!, board('nueva')]) {
    boardContext.board = own
    own.legend = false
    markDirty()
    const file = { boards: deepClone(await drawnLibrary()) }
    expect(file.boards.find(({ id }) => id === own.id)).toMatchObject({ legend: false, example: false })
    expect([session.saved.get(own.id)?.legend ?? true, session.dirty]).toEqual([true, true])

    // The board is saved, and then drawn on again. Restoring the first file and then the newer one makes no copies.
    await saveBoard(false)
    const later = { boards: deepClone([drawOn(session.saved.get(own.id)!)]) }
    session.saved.clear()
    await restore(file)
    await restore(later)
    expect(drawings().filter(drawing => drawing.includes('(copia)'))).toEqual([])
  }
})

test('the open board is replaced unless it has unsaved changes, which are saved as a copy', async () => {
  const old = board('abierta')
  const drawn = drawOn(old)
  await restore({ boards: [drawn] })
  expect([boardContext.board!.legend, session.dirty]).toEqual([false, false])
  boardContext.board!.title = 'Sin guardar'
  markDirty()
  await restore({ boards: [old] })
  expect([boardContext.board!.title, session.dirty]).toEqual(['Sin guardar', true])
  await saveBoard(false)
  expect(drawings().slice(0, 3)).toEqual(['Sin guardar (copia): later', 'a: first', 'abierta (copia): later'])
  expect(session.saved.get('abierta')).toEqual(old)
})
