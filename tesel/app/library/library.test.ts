import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openBoard } from '../../editor/commands/open-board.ts'
import { closeModal, type ModalEntry, topModal } from '../../editor/dialogs/modal-store.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty, readDraft } from '../../model/draft.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { uiStore } from '../../model/ui-store.ts'
import { changeProfile } from '../profile.ts'
import {
  copyBoardsToFolder,
  deleteBoards,
  deleteFromLibrary,
  duplicateBoards,
  makeTemplate,
  moveLibraryItems,
  newBoardFromTemplate,
} from './board-commands.ts'
import { duplicateMarked } from './bulk-actions.ts'
import { duplicateCard, saveCardAsTemplate, startFromTemplate } from './card-actions.ts'
import { createBoardFolder, deleteBoardFolder, editBoardFolder } from './folder-commands.ts'
import {
  boardChildFolders,
  boardDescendantFolders,
  boardFolderPath,
  canMoveFolder,
  folderBoardCount,
} from './folders.ts'
import { createPanel } from './panel.ts'
import {
  addPhase,
  adjacentPhase,
  boardPhases,
  exerciseCards,
  lastPhaseByExercise,
  openPhases,
  phaseBadge,
} from './phases.ts'
import { sampleBoards } from './samples.ts'
import { confirmUnsaved, saveBoard, saveCommand } from './save-board.ts'

// Drawing on the stage needs a real page. These tests only check which board is open.
vi.mock('../../editor/commands/open-board.ts', () => ({
  openBoard: vi.fn((board: Board) => {
    boardContext.board = deepClone(board)
    session.dirty = false
  }),
}))
vi.stubGlobal('document', { hidden: false, addEventListener() {}, getElementById: () => null })

const NO_ROOM = 'No se pudo guardar: no hay espacio o el navegador no lo permite. Haz una copia de seguridad.'

async function fill(...boards: Board[]) {
  for (const board of boards) {
    session.saved.set(board.id, board)
    await boardStore.put(board)
  }
}

const folder = (id: string, parent?: string) => ({
  id,
  name: id.toUpperCase(),
  created: 1,
  ...(parent && { parent }),
})
const toast = () => uiStore.getState().toastMsg
const stored = async () => new Map((await boardStore.all()).map(board => [board.id, board]))

/** Closes the dialogs that a task opens, one after the other, with these answers. */
async function answering<T>(task: Promise<T>, ...answers: unknown[]): Promise<T> {
  for (const answer of answers) {
    await vi.waitUntil(topModal)
    closeModal(topModal()!.id, answer)
  }
  return task
}

beforeEach(async () => {
  await boardStore.open()
  for (const { id } of await boardStore.all()) await boardStore.del(id)
  session.saved.clear()
  Object.assign(session, { folders: [], dirty: false })
  uiStore.setState({ toastMsg: '' })
  lastPhaseByExercise.clear()
  openBoard(board('abierta'))
})

afterEach(() => vi.restoreAllMocks())

test('the first save asks whether to store a board or a template; later ones just save', async () => {
  markDirty()
  expect(await answering(saveCommand(), null)).toBe(false)
  expect(session.saved.size).toBe(0)

  expect(await answering(saveCommand(), 'board')).toBe(true)
  expect([toast(), session.dirty]).toEqual(['Guardada en Mis pizarras', false])
  await vi.waitFor(async () =>
    expect(await boardStore.get('draft')).toMatchObject({ board: { id: 'abierta' }, dirty: false }),
  )
  expect(await boardStore.get('lastId')).toBe('abierta')
  // Saving again without a change makes no newer version.
  const { updated } = boardContext.board!
  expect([await saveCommand(false), boardContext.board!.updated]).toEqual([true, updated])

  openBoard(board('otra', { folder: 'f' }))
  await answering(saveCommand(false), 'tpl')
  expect(toast()).toBe('Guardada como plantilla: la tienes en Mis pizarras › Plantillas')
  expect((await stored()).get('otra')).toMatchObject({ tpl: true, folder: null })
  await saveCommand()
  expect(toast()).toBe('Plantilla guardada')
})

test('a saved board stays in its folder, and no longer counts as an example', async () => {
  await fill(board('abierta', { folder: 'f', example: true }))
  openBoard(board('abierta', { example: true }))
  await saveBoard(true)
  const saved = (await stored()).get('abierta')!
  expect([saved.folder, saved.example, boardContext.board!.folder]).toEqual(['f', undefined, 'f'])

  boardContext.board!.folder = null
  await saveBoard(true)
  expect((await stored()).get('abierta')!.folder).toBeNull()
})

test.each([
  ['changed', 2],
  ['restored from an old file', 0.5],
])('a stored board that another window has %s is kept: saving makes a copy', async (_, updated) => {
  const theirs = board('abierta', { title: 'Suya', updated, folder: 'f', ex: 'e', exN: 1 })
  await fill(theirs)
  openBoard({ ...theirs, title: 'Mía', updated: 1 })
  await saveBoard(false)
  expect(toast()).toBe('Guardada como «Mía (copia)»: la otra se cambió mientras tanto')
  const { id, folder, ex } = boardContext.board!
  expect([folder, ex]).toEqual(['f', undefined])
  expect([...(await stored())].map(([id, { title }]) => [id, title]).sort()).toEqual(
    [
      ['abierta', 'Suya'],
      [id, 'Mía (copia)'],
    ].sort(),
  )

  // If only the time of the last change differs, no copy is needed.
  openBoard({ ...theirs, updated: 1 })
  await saveBoard(true)
  expect([toast(), session.saved.size]).toEqual(['Guardada en Mis pizarras', 2])
})

test('what is drawn while the device writes still counts as unsaved', async () => {
  markDirty()
  const put = boardStore.put
  vi.spyOn(boardStore, 'put').mockImplementationOnce(async record => {
    boardContext.board!.title = 'cambiada mientras tanto'
    markDirty()
    return put(record)
  })
  expect(await saveBoard(true)).toBe(true)
  expect(session.dirty).toBe(true)
  expect((await stored()).get('abierta')!.title).toBe('abierta')
})

test('moving many boards doesn’t bring back the old version of one that is saved or deleted meanwhile', async () => {
  await fill(board('1'), board('2'), board('abierta'))
  const put = boardStore.put
  let writeFirst = () => {}
  vi.spyOn(boardStore, 'put').mockImplementationOnce(async record => {
    await new Promise<void>(resolve => {
      writeFirst = resolve
    })
    return put(record)
  })
  const moving = moveLibraryItems(['1', '2', 'abierta'], [], null)
  boardContext.board!.title = 'cambiada'
  await saveBoard(false)
  await deleteBoards([session.saved.get('2')!])
  writeFirst()
  await moving
  expect([...(await stored()).values()].map(({ title }) => title)).toEqual(['1', 'cambiada'])
})

test('when the device is full, every command says so instead of reporting success', async () => {
  vi.spyOn(boardStore, 'put').mockResolvedValue(false)
  vi.spyOn(boardStore, 'set').mockResolvedValue(false)
  session.folders.push({ id: 'f', name: 'F', created: 1 })
  const source = board('a', { ex: 'e', exN: 1 })
  session.saved.set('a', source)
  markDirty()
  const operations = [
    () => saveBoard(false),
    () => duplicateBoards([source]),
    () => makeTemplate(source, 'P'),
    () => addPhase(source),
    () => moveLibraryItems(['a'], [], null),
    () => copyBoardsToFolder(['a'], null),
    () => moveLibraryItems([], ['f'], null),
    () => changeProfile({ autoNum: false }),
  ]
  for (const operation of operations) {
    uiStore.setState({ toastMsg: '' })
    await operation()
    expect(toast()).toBe(NO_ROOM)
  }
  expect(session.dirty).toBe(true)
})

test.each([
  [['discard'], true],
  [[null], false],
  [['save', 'board'], true],
  [['save', null], false],
])('answering %j about unsaved changes lets another board open: %s', async (answers, goesOn) => {
  expect(await confirmUnsaved()).toBe(true)
  markDirty()
  expect(await answering(confirmUnsaved(), ...answers)).toBe(goesOn)
})

test('a board made from a template is new and unsaved, and begins with the same title', async () => {
  const template = board('p', {
    title: 'Salidas',
    tpl: true,
    thumb: 'data:image/jpeg;base64,x',
    folder: null,
  })
  newBoardFromTemplate(template, 'f')
  const { id, tpl, thumb, title, folder } = boardContext.board!
  expect(id).not.toBe('p')
  expect([tpl, thumb, title, folder, session.dirty]).toEqual([undefined, undefined, 'Salidas', 'f', true])
  expect(toast()).toBe('Nueva pizarra desde «Salidas»: cambia el título y guárdala')
  await vi.waitFor(async () => expect(await boardStore.get('draft')).toMatchObject({ dirty: true }))
})

test('using the open template asks to save its changes, and the new board has them', async () => {
  const template = board('p', { tpl: true })
  await fill(template)
  openBoard(template)
  boardContext.board!.title = 'Cambiada'
  markDirty()
  const panel = createPanel(null, () => {})
  await answering(startFromTemplate(panel, template), 'save')
  expect(boardContext.board).toMatchObject({ title: 'Cambiada', id: expect.not.stringMatching(/^p$/) })
})

test('phases are badged by their order, whatever gaps their numbers have', async () => {
  const phases = [7, 1, 3].map(exN => board(`f${exN}`, { ex: 'e', exN }))
  await fill(...phases, board('sola'), board('plantilla', { ex: 'e', exN: 2, tpl: true }))
  const [last, first, middle] = phases as [Board, Board, Board]
  expect(boardPhases(middle).map(phase => phaseBadge(phase))).toEqual(['Inicio', 'Fase 1/2', 'Fase 2/2'])
  expect(phaseBadge(session.saved.get('sola')!)).toBe('')
  expect([adjacentPhase(middle, -1), adjacentPhase(middle, 1), adjacentPhase(last, 1)]).toEqual([
    first,
    last,
    null,
  ])
  expect(await addPhase(last)).toMatchObject({ ex: 'e', exN: 8 })

  // In the library, an exercise has one card: for the phase that it last showed, else the open one, else the first.
  const cards = (open?: string) => exerciseCards([...session.saved.values()], open).map(({ id }) => id)
  expect(cards()).toEqual(['f1', 'sola', 'plantilla'])
  expect(cards('f3')).toEqual(['f3', 'sola', 'plantilla'])
  lastPhaseByExercise.set('e', 'f7')
  expect(cards('f3')[0]).toBe('f7')

  // The stage still shows the open phase when it has been deleted.
  session.saved.delete(middle.id)
  expect(openPhases(middle).map(({ id }) => id)).toEqual(['f1', 'f3', 'f7', expect.any(String)])
})

test('adding a phase to a single board puts both into a new exercise, also when that board is open', async () => {
  const source = board('abierta')
  await fill(source)
  const phase = (await addPhase(source))!
  expect([source.exN, phase.exN, phase.ex]).toEqual([1, 2, source.ex])
  expect(boardContext.board!.ex).toBe(source.ex)
  expect((await stored()).get('abierta')!.ex).toBe(source.ex)
})

test('folders inside each other or themselves, or without their parent, cause no endless loop', () => {
  session.folders = [
    folder('a', 'b'),
    folder('b', 'a'),
    folder('c', 'gone'),
    folder('d', 'c'),
    folder('e', 'e'),
  ]
  session.saved = new Map([
    ['1', board('1', { folder: 'd' })],
    ['2', board('2', { folder: 'c', tpl: true })],
    ['3', board('3')],
  ])
  expect(boardChildFolders(null).map(({ id }) => id)).toEqual(['c', 'e'])
  expect(boardDescendantFolders('a')).toEqual(['b'])
  expect(boardFolderPath('d').map(({ id }) => id)).toEqual(['c', 'd'])
  expect(boardFolderPath('a')).toHaveLength(2)
  expect([folderBoardCount('c'), folderBoardCount('e'), folderBoardCount(null)]).toEqual([1, 0, 2])
  expect([canMoveFolder('c', 'd'), canMoveFolder('d', 'e'), canMoveFolder('d', null)]).toEqual([
    false,
    true,
    true,
  ])
})

test('a message counts what was moved, and a folder never moves into itself', async () => {
  session.folders = [folder('a'), folder('b', 'a'), folder('c')]
  await fill(board('abierta'), board('2'), board('3', { ex: 'e', exN: 1 }), board('4', { ex: 'e', exN: 2 }))
  expect(await moveLibraryItems([], ['a'], 'b')).toBe(0)
  expect(toast()).toBe('Una carpeta no se puede mover dentro de sí misma')
  expect(await moveLibraryItems(['abierta'], ['a'], 'b')).toBe(1)
  expect(toast()).toBe('Pizarra movida a «B»')
  expect(boardContext.board!.folder).toBe('b')
  expect(await moveLibraryItems(['abierta', '2'], ['b', 'c'], null)).toBe(4)
  expect(toast()).toBe('2 pizarras movidas y 2 carpetas movidas a «Inicio»')
  expect((await stored()).get('2')!.folder).toBeNull()

  expect((await readDraft())!.board.folder).toBeNull()

  await copyBoardsToFolder(['2', '3', '4'], 'a')
  expect(toast()).toBe('3 pizarras copiadas a «A»')
  const copies = [...session.saved.values()].filter(({ folder }) => folder === 'a')
  expect(copies.map(({ exN }) => exN)).toEqual([undefined, 1, 2])
  expect(new Set(copies.map(({ ex }) => ex)).size).toBe(2)
  expect(copies[1]!.ex).not.toBe('e')
})

test('copies of the open board hold what was drawn on it since it was saved', async () => {
  const saved = board('abierta')
  await fill(saved)
  boardContext.board!.title = 'Lo último'
  markDirty()
  const panel = createPanel(null, () => {})
  await duplicateCard(panel, saved)
  await answering(saveCardAsTemplate(panel, saved), 'Plantilla')
  await copyBoardsToFolder(['abierta'], 'f')
  expect([...session.saved.values()].map(({ title }) => title)).toEqual([
    'abierta',
    'Lo último (copia)',
    'Plantilla',
    'Lo último',
  ])
  expect(session.dirty).toBe(true)
})

test('two hurried taps on "Duplicar" make one copy', async () => {
  await fill(board('1'), board('2'))
  const panel = createPanel(null, () => {})
  panel.state.setState({ boards: new Set(['1', '2']) })
  await Promise.all([duplicateMarked(panel), duplicateMarked(panel)])
  expect([...session.saved.values()].map(({ title }) => title)).toEqual(['1', '2', '1 (copia)', '2 (copia)'])
  expect(toast()).toBe('2 pizarras duplicadas')
})

test('deleting asks first and names the board, which stays on the stage if it is open', async () => {
  await fill(
    board('abierta', { title: '<b>' }),
    board('f1', { ex: 'e', exN: 1 }),
    board('f2', { ex: 'e', exN: 2 }),
  )
  const asking = deleteFromLibrary(session.saved.get('abierta')!)
  await vi.waitUntil(topModal)
  expect(String((topModal() as ModalEntry<'confirm'>).props.text)).toBe(
    '¿Borrar «&lt;b&gt;»? No se puede deshacer.',
  )
  expect(await answering(asking, 'una')).toBe(true)
  expect([boardContext.board!.id, session.dirty, session.saved.has('abierta')]).toEqual([
    'abierta',
    true,
    false,
  ])

  await answering(deleteFromLibrary(session.saved.get('f1')!), 'todo')
  expect([toast(), (await stored()).size]).toEqual(['Ejercicio borrado', 0])
})

test('deleting a folder deletes all folders and boards below it', async () => {
  const root = (await answering(createBoardFolder(null), { name: 'Cadete', color: '#4FC3F0' }))!
  const child = (await answering(createBoardFolder(root.id), { name: 'Salidas', color: null }))!
  expect(child).not.toHaveProperty('color')
  await answering(editBoardFolder(root), { name: 'Juvenil', color: null })
  expect(await boardStore.get('folders')).toMatchObject([{ name: 'Juvenil' }, { parent: root.id }])
  expect(root).not.toHaveProperty('color')

  await fill(board('1', { folder: child.id }), board('2'))
  const asking = deleteBoardFolder(root)
  await vi.waitUntil(topModal)
  expect(String((topModal() as ModalEntry<'confirm'>).props.text)).toBe(
    '¿Eliminar la carpeta «Juvenil»? Se borrarán 2 carpetas (ella y sus subcarpetas) y 1 pizarra. No se puede deshacer.',
  )
  await answering(asking, true)
  expect([[...(await stored()).keys()], await boardStore.get('folders')]).toEqual([['2'], []])
})

test('there are three sample boards, the last is the newest, and no two items share an id', () => {
  const samples = sampleBoards()
  expect(samples.map(({ id, items }) => [id, items.length])).toEqual([
    ['ej-blocaje', 16],
    ['ej-centro', 12],
    ['ej-bote', 12],
  ])
  expect(samples[2]!.updated - samples[0]!.updated).toBe(200_000)
  const ids = samples.flatMap(({ items }) => items.map(({ id }) => id))
  expect(new Set(ids).size).toBe(ids.length)
})
