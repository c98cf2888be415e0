import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Markup } from '../../../common/markup.ts'
import { closeModal, topModal } from '../../editor/dialogs/modal-store.ts'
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
import { saveBoard } from './save-board.ts'

// The stage and the share sheet need a page.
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

test('some boards are written with every folder and the profile, and come back', async () => {
  session.profile.name = 'Marta'
  expect(await exportBackup(new Set(['a']))).toBe(true)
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
  for (const result of ['1 pizarra', 'nada nuevo']) {
    await restoreBackup(written)
    expect([toast(), session.folders.length, session.profile.name]).toEqual([
      `Copia restaurada: ${result}`,
      1,
      'Marta',
    ])
  }
  expect(await stored('a')).toMatchObject({ folder: 'f' })
})

test('a share sheet that was closed is no backup', async () => {
  vi.mocked(shareFile).mockResolvedValueOnce('cancel')
  expect([await exportBackup(), toast(), session.profile.lastBackup]).toEqual([false, '', undefined])
})

test.each(['no es JSON', 'null', { app: 'otra', boards: [] }, { app: 'velmar-tesel' }])(
  '%j is refused',
  async backup => {
    await restoreBackup(file(backup))
    expect([toast(), session.saved.size]).toEqual(['Ese archivo no es una copia de VELMAR Tesel.', 2])
  },
)

test('what comes from outside is taken only as far as it is sound', async () => {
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

test('the profile is taken only where nobody has said who they are', async () => {
  const backup = { profile: { name: 'Otra', exportZoom: false, lastBackup: 5 } }
  session.profile.club = 'Robledal'
  await restore(backup)
  expect(session.profile.name).toBe('')
  session.profile.club = ''
  await restore(backup)
  expect([session.profile.name, session.profile.lastBackup]).toEqual(['Otra', undefined])
})

test('a full device is told of, not success', async () => {
  vi.spyOn(boardStore, 'put').mockResolvedValueOnce(false)
  await restore({ boards: [board('c'), board('d')] })
  expect(toast()).toMatch(/^No se pudo guardar: no hay espacio/)
})

/** Restores a file, answering the question that it must bring; answers that and the titles in the library. */
async function restoreAnswering(answer: unknown, ...backup: Parameters<typeof restore>) {
  const restoring = restore(...backup)
  const { id, props } = await vi.waitUntil(topModal)
  closeModal(id, answer)
  await restoring
  return [String((props as { text: Markup }).text.text), ...titles()]
}
const titles = () => [...session.saved.values()].map(({ title }) => title)

/** The same board, drawn on. */
function drawOn(own: Board, more: Partial<Board>): Board {
  const next = { ...deepClone(own), ...more }
  markVersion(next)
  return next
}

test('where one version was made from the other, the coach reads of every board, and what happens to both', async () => {
  const boards = ['a', 'b', 'c', 'd', 'e'].map(id => board(id))
  const drawn = boards.map(board => drawOn(board, { legend: false }))
  drawn[1]!.title = 'Penaltis'
  const reset = () => {
    session.saved = new Map([...boards.slice(0, 4), drawn[4]!].map(board => [board.id, board]))
  }
  reset()
  const file = { boards: [...drawn.slice(0, 4), boards[4]] }
  expect(await restoreAnswering(null, file)).toEqual([
    'Hay dos versiones de lo mismo, una hecha sobre la otra. ¿Guardas solo la última?<small>La del archivo es posterior, y sustituiría a la tuya: «a», «b» (ahora «Penaltis»), «c» y «d».</small><small>La tuya es posterior, y la del archivo no se añadiría: «e».</small>',
    ...['a', 'b', 'c', 'd', 'e'],
  ])
  expect((await restoreAnswering(false, file)).slice(1)).toEqual(['a', 'Penaltis', 'c', 'd', 'e'])
  expect([...session.saved.values()].some(({ legend }) => legend)).toBe(false)
  reset()
  const copies = ['a (copia)', 'b (copia)', 'c (copia)', 'd (copia)', 'e (copia)']
  expect((await restoreAnswering(true, file)).slice(1)).toEqual(['a', 'Penaltis', 'c', 'd', 'e', ...copies])
  const isOld = ({ title }: Board) => copies.includes(title)
  expect([...session.saved.values()].every(board => board.legend === isOld(board))).toBe(true)
  await restore(file)
  expect(toast()).toBe('Copia restaurada: nada nuevo')
})

test('what only has an id or a name in common lies beside, unasked, under a name of its own', async () => {
  const first = drawOn(session.saved.get('a')!, {})
  session.saved.set('a', first)
  await restore({
    boards: [
      { ...first, updated: 2, legend: false },
      board('z', { title: 'a' }),
      board('y', { title: 'a (copia)' }),
      ...['x', 'w'].map(id => board(id, { title: 'Nueva pizarra' })),
    ],
  })
  expect(session.saved.get('a')).toBe(first)
  expect(titles()).toEqual([
    ...['a', 'b', 'a (copia 2)', 'a (copia 3)', 'a (copia)'],
    ...['Nueva pizarra', 'Nueva pizarra'],
  ])
})

test('examples that nobody has made anything of are neither brought nor kept', async () => {
  const example = (id: string, more = {}) => board(id, { example: true, ...more })
  session.saved = new Map(['x', 'y', 'z'].map(id => [id, example(id, { title: 'Ejemplo' })]))
  await restore({
    boards: [
      board('x'),
      example('y', { updated: 2 }),
      example('z', { ex: 'e' }),
      board('w', { ex: 'e', exN: 2 }),
    ],
  })
  expect(titles()).toEqual(['x', 'Ejemplo', 'z', 'w'])
})

test('folders come but for those of the same name, and a board that lies in none here goes where the file has it', async () => {
  const folders = [
    { id: 'h', name: 'Altos', parent: 'g' },
    { id: 'g', name: 'F' },
    { id: 'i', name: 'Altos' },
  ]
  const filed = { a: 'i', b: 'i', c: 'h', d: 'g' }
  await restore({ folders, boards: Object.entries(filed).map(([id, folder]) => board(id, { folder })) })
  expect(['a', 'b', 'c', 'd'].map(id => session.saved.get(id)!.folder)).toEqual(['f', 'i', 'h', 'f'])
  expect(session.folders.map(({ id, parent }) => [id, parent])).toEqual([
    ['f', undefined],
    ['h', 'f'],
    ['i', undefined],
  ])

  // The folder of one that was open was deleted, and it was saved again.
  const lost = { boards: [board('e', { folder: 'gone' })] }
  for (let times = 1; times <= 2; times++) await restore(lost)
  expect(toast()).toBe('Copia restaurada: nada nuevo')
})

test('the stage follows what is restored; what is unsaved there stays, and is saved beside', async () => {
  await restore({ boards: [board('abierta', { title: 'Del archivo' })] })
  expect([boardContext.board!.title, session.dirty]).toEqual(['Del archivo', false])

  const drawn = drawOn(boardContext.board!, { title: 'Del móvil' })
  boardContext.board!.legend = false
  markDirty()
  await restoreAnswering(false, { boards: [drawn] })
  expect([boardContext.board!.title, session.dirty]).toEqual(['Del archivo', true])
  await saveBoard(false)
  expect(titles()).toEqual(['a', 'b', 'Del móvil', 'Del archivo (copia)'])

  // A phase that was deleted elsewhere gives way to the one that goes on without it.
  const [first, second] = ['x', 'y'].map((id, i) => board(id, { ex: 'x', exN: i + 1 })) as [Board, Board]
  for (const phase of [first, second]) session.saved.set(phase.id, phase)
  boardContext.board = deepClone(second)
  session.dirty = false
  const shortened = deepClone(first)
  markVersion(shortened, [second])
  await restoreAnswering(false, { boards: [shortened] })
  expect([boardContext.board.id, session.dirty, session.saved.has('y')]).toEqual(['x', false, false])
})
