import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { closeModal, topModal } from '../../editor/dialogs/modal-store.ts'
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
  for (const result of ['1 pizarra', 'ya estaba todo aquí']) {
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
  await restore({
    folders: [
      { id: 'f', name: 'Otra' },
      { id: 'g', name: 7, color: 'red"><script>', parent: 'no vale' },
      { id: 'h', color: '#4FC3F0', parent: 'g' },
      { id: 'no vale' },
      null,
    ],
    boards: [board('a', { title: 'Del archivo' }), board('dos palabras', { view: 'completo' }), board(''), 4],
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
  expect(toast()).toBe(
    'Copia restaurada: 2 pizarras · una tenía dos versiones: la más antigua queda como «Del archivo»',
  )
  expect([...session.saved.values()].map(({ title }) => title)).toEqual([
    'a',
    'b',
    'Del archivo',
    'dos palabras',
  ])
  expect([...session.saved.values()].at(-1)!.view).toBe('tres')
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

test('a coach with a name stays who they are', async () => {
  session.profile.club = 'Robledal'
  await restore({ profile: { name: 'Otra', exportZoom: false } })
  expect(session.profile).toMatchObject({ name: '', club: 'Robledal' })
})

test('a full device is told of, not success', async () => {
  vi.spyOn(boardStore, 'put').mockResolvedValueOnce(false)
  await restore({ boards: [board('c'), board('d')] })
  expect(toast()).toMatch(/^No se pudo guardar: no hay espacio/)
})

test('the open board is restored on the stage too, if its changes may go', async () => {
  const backup = { boards: [board('abierta', { title: 'Del archivo' })] }
  const answering = async (...answers: unknown[]) => {
    const restoring = restore(backup)
    for (const answer of answers) {
      await vi.waitUntil(topModal)
      closeModal(topModal()!.id, answer)
    }
    await restoring
  }
  markDirty()
  await answering(null)
  expect([session.saved.has('abierta'), boardContext.board!.title]).toEqual([false, 'abierta'])
  await answering('discard')
  expect([boardContext.board!.title, session.dirty]).toEqual(['Del archivo', false])

  // Nothing is asked for a file that changes nothing. An older state is added if the coach wants it.
  const titles = () => [...session.saved.values()].map(({ title }) => title).slice(2)
  boardContext.board!.legend = false
  markDirty()
  await answering()
  expect([session.dirty, toast()]).toEqual([true, 'Copia restaurada: ya estaba todo aquí'])
  await saveBoard(false)
  await answering(true)
  await restore(backup)
  expect(titles()).toEqual(['Del archivo', 'Del archivo (copia)'])

  // Drawn on both sides: the last one is on the stage, the other beside it.
  await restore({ boards: [board('abierta', { title: 'Del móvil', updated: Date.now() + 1 })] })
  expect([titles(), boardContext.board!.title]).toEqual([
    ['Del móvil', 'Del archivo (copia)', 'Del archivo'],
    'Del móvil',
  ])
  expect(toast()).toBe(
    'Copia restaurada: 2 pizarras · una tenía dos versiones: la más antigua queda como «Del archivo»',
  )
})
