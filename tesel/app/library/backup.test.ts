import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Markup } from '../../../common/markup.ts'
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
import { boardPhases } from './phases.ts'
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
  session.saved.clear()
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
  expect(toast()).toBe('Copia restaurada: 2 pizarras')
  expect([...session.saved.values()].map(({ title }) => title)).toEqual(['Del archivo', 'dos palabras'])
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

test('only a device without boards takes the profile and the empty folders, and nobody’s name', async () => {
  const folders = ['g', 'h', 'i'].map((id, i, ids) => ({ id, parent: ids[i - 1] }))
  const backup = {
    folders,
    boards: [board('c', { folder: 'h' })],
    profile: { name: 'Otra', exportZoom: false },
  }
  const taken = () => [session.profile.name, session.folders.map(({ id }) => id).join('')]
  await restore(backup)
  expect(taken()).toEqual(['', 'fgh'])
  session.saved = new Map([['a', board('a', { example: true })]])
  await restore(backup)
  expect(taken()).toEqual(['Otra', 'fghi'])
  session.saved.clear()
  Object.assign(session.profile, { name: '', club: 'Robledal' })
  await restore(backup)
  expect(taken()).toEqual(['', 'fghi'])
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

test('who would lose a drawing is asked once, by name', async () => {
  const boards = ['a', 'b', 'c', 'd', 'e'].map(id => board(id))
  const reset = () => {
    session.saved = new Map(boards.map(board => [board.id, board]))
  }
  const drawnOn = boards.map(({ id }) => board(id, { title: `${id}2`, updated: 5, prev: [1] }))
  reset()
  const question =
    'La copia trae cambios de «a» (ahora «a2»), «b» (ahora «b2»), «c» (ahora «c2») y 2 más.<small>¿Guardar también lo de aquí, tal como está?</small>'
  expect(await restoreAnswering(null, { boards: drawnOn })).toEqual([question, 'a', 'b', 'c', 'd', 'e'])
  expect(await restoreAnswering(false, { boards: drawnOn })).toEqual([question, 'a2', 'b2', 'c2', 'd2', 'e2'])
  reset()
  expect(await restoreAnswering(true, { boards: drawnOn.slice(0, 1) })).toEqual([
    question.replace(/, .* más/, ''),
    'a2',
    ...['b', 'c', 'd', 'e', 'a'],
  ])
  expect(toast()).toBe('Copia restaurada: 2 pizarras · lo más antiguo queda en «a»')

  // Whoever carries his own boards is only asked where one has become another drill.
  reset()
  session.profile.name = 'Marta'
  const [first, second] = drawnOn.map(board => ({ ...board, title: board.id, legend: false }))
  await restore({ boards: [first!], profile: { name: 'Marta' } })
  expect(session.saved.get('a')!.legend).toBe(false)
  const asked = await restoreAnswering(null, {
    boards: [{ ...second!, title: 'Penaltis' }],
    profile: { name: 'Marta' },
  })
  expect(asked[0]).toContain('«b» (ahora «Penaltis»)')
})

test('an older version is offered from a file of before, or one that holds nothing else', async () => {
  const updated = Date.parse('2026-03-10')
  const library = [board('a', { title: 'Hoy', updated, prev: [1] }), board('b')]
  const question =
    'La copia trae una versión más antigua de «a» (ahora «Hoy»).<small>¿Añadir también lo antiguo?</small>'
  for (const [exported, boards, isAsked] of [
    ['2026-03-09', [board('a'), board('c')], true],
    ['2026-03-11', [board('a'), board('c')], false],
    ['2026-03-11', [board('a'), board('b')], true],
  ] as const) {
    session.saved = new Map(library.map(board => [board.id, board]))
    if (!isAsked) await restore({ exported, boards })
    else expect((await restoreAnswering(true, { exported, boards }))[0]).toBe(question)
    expect(titles().includes('a')).toBe(isAsked)
    // Once is enough.
    if (isAsked) await restore({ exported, boards })
  }
})

test('the stage follows what is restored; what is unsaved there stays, and is saved beside', async () => {
  await restore({ boards: [board('abierta', { title: 'Del archivo', updated: 2 })] })
  expect([boardContext.board!.title, session.dirty]).toEqual(['Del archivo', false])

  boardContext.board!.legend = false
  markDirty()
  await restoreAnswering(false, {
    boards: [board('abierta', { title: 'Del móvil', updated: 3, prev: [2] })],
  })
  expect([boardContext.board!.title, session.dirty]).toEqual(['Del archivo', true])
  await saveBoard(false)
  expect(titles()).toEqual(['a', 'b', 'Del móvil', 'Del archivo (copia)'])

  // Where the exercise has made room for another one, so has its open phase.
  const phases = ['x', 'y'].map((id, i) => board(id, { updated: 5 + i, ex: 'x', exN: i + 1 }))
  for (const phase of phases) session.saved.set(phase.id, phase)
  boardContext.board = deepClone(phases[1]!)
  markDirty()
  await restore({ boards: [board('x', { title: 'Otro', updated: 9 })] })
  await saveBoard(false)
  expect(boardPhases(boardContext.board!).map(({ title }) => title)).toEqual(['x', 'y'])
  expect(toast()).toBe('Copia restaurada: 3 pizarras · lo más antiguo queda en «x» y «y»')
})
