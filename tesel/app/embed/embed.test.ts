import { beforeEach, expect, test, vi } from 'vitest'
import { boardContext } from '../../model/context.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { uiStore } from '../../model/ui-store.ts'
import { exportOptions, hasExportOverrides, setExportOverrides } from '../export/options.ts'
import { validatePrefs } from '../valid-profile.ts'
import {
  addEmbeddedPhase,
  deleteOpenPhase,
  embeddedExercise,
  embeddedPhaseBoards,
  loadEmbeddedPhases,
  nextFreePhaseIndex,
  phaseIndexOf,
  switchEmbeddedPhase,
  unsavedPhases,
} from './exercise.ts'
import { applyPlannerInit } from './init.ts'
import { saveToPlanner } from './save.ts'

// Drawing on the stage needs a real page. These tests only check which board is open.
vi.mock('../../editor/commands/open-board.ts', () => ({
  openBoard(board: Board) {
    boardContext.board = deepClone(board)
    session.dirty = false
  },
}))
const paint = vi.hoisted(() => vi.fn(async () => ({ toDataURL: () => 'data:image/png;base64,' as string })))
vi.mock('../../model/export-image.ts', () => ({ renderBoardImage: paint }))
vi.useFakeTimers()

const board = (id: string, more: object = {}) => ({ id, title: id, view: 'area', items: [], ...more })
const open = () => boardContext.board!
const indices = () => embeddedPhaseBoards().map(phaseIndexOf)
const toast = () => uiStore.getState().toastMsg

/** Opens an exercise with boards at these indices, the first one open. */
function openExercise(at: number[], max = 4, photos: number[] = []) {
  const list = at.map(n => ({ n, board: board(`b${n}`) }))
  return loadEmbeddedPhases(list, at[0]!, photos, 'Centros', max)
}

beforeEach(() => {
  embeddedExercise.on = false
  session.dirty = false
})

test.each([
  [undefined, {}],
  ['texto', {}],
  [{ defGrid: 3, exportBg: 'azul', exportHeader: 'sí', other: 1 }, {}],
  [
    { defGrid: 5, exportBg: 'light', exportLegPos: 'x'.repeat(30) },
    { defGrid: 5, exportBg: 'light', exportLegPos: 'x'.repeat(20) },
  ],
])('of the preferences %j, %j are kept', (given, kept) => expect(validatePrefs(given)).toEqual(kept))

test('the planner’s first message replaces the coach’s data and the open board, without invalid values', () => {
  session.profile.lastBackup = 7
  applyPlannerInit({
    profile: { name: 'n'.repeat(100), club: 3, crest: 'data:image/png;base64,A B' },
    prefs: { defGrid: 2, exportHeader: true },
    board: board('a b'),
    title: 't'.repeat(100),
  })
  expect(session.profile).toMatchObject({
    name: 'n'.repeat(80),
    club: '',
    crest: '',
    defGrid: 2,
    exportHeader: true,
    exportZoom: false,
    lastBackup: 7,
  })
  expect([open().title, session.dirty, embeddedExercise.on]).toEqual(['t'.repeat(80), false, false])
  applyPlannerInit({ board: 'nada' })
  expect([open().title, open().grid, session.profile.exportHeader]).toEqual([
    'Nueva pizarra',
    undefined,
    false,
  ])
})

test('an exercise shows all its boards, even beyond its limit; a missing one begins as a copy of the one before', () => {
  const five = [0, 1, 2, 3, 4].map(n => ({ n, board: board(`b${n}`, { tpl: true }) }))
  expect(loadEmbeddedPhases(five, 1, null, 'Centros', 3)).toBe(true)
  expect([indices(), open().title, phaseIndexOf(open()), open().tpl]).toEqual([
    [0, 1, 2, 3, 4],
    'Centros',
    1,
    undefined,
  ])
  openExercise([0], 7)
  expect(embeddedExercise.max).toBe(4)
  openExercise([0], 1)
  expect(embeddedExercise.max).toBe(2)

  const items = [{ id: 't', t: 'tok', kind: 'gk', x: 0, y: 2, rot: 90, color: '#F2C230' }]
  loadEmbeddedPhases([{ n: 0, board: board('a', { items }) }, { n: 2 }], 2, [], 'Centros')
  expect([indices(), phaseIndexOf(open()), open().items.length, session.dirty]).toEqual([[0, 2], 2, 1, true])
  loadEmbeddedPhases([{ n: 0 }], 0, [], 'Centros')
  expect([indices(), open().title, session.dirty]).toEqual([[0], 'Centros', false])
  expect([loadEmbeddedPhases([], 0, [], ''), loadEmbeddedPhases('nada', 0, [], '')]).toEqual([false, false])
})

test.each<[number[], number, number | null, number[]?]>([
  [[0], 2, 1],
  [[0, 1], 2, null],
  [[0, 2], 4, 3],
  [[0, 3], 4, 1],
  [[0, 1, 2, 4], 4, null],
  [[0], 4, 2, [1]],
  [[0, 2], 4, 1, [3]],
  [[0], 4, 1, [1, 2, 3]],
])('with boards at %j and room for %i pictures, the next board goes to %s', (at, max, next, photos) => {
  openExercise(at, max, photos)
  expect(nextFreePhaseIndex()).toBe(next)
})

test('boards can be added, switched and deleted; the exercise has one title and one mark for unsaved changes', () => {
  openExercise([0], 2, [1])
  open().title = 'Salidas'
  addEmbeddedPhase()
  expect(toast()).toBe('Pizarra 2 creada: al guardar sustituirá a la foto que tenía en Norba')
  expect([embeddedExercise.fotos, phaseIndexOf(open()), open().title, session.dirty]).toEqual([
    [],
    1,
    'Salidas',
    true,
  ])
  addEmbeddedPhase()
  expect(toast()).toBe('Un ejercicio normal puede tener 2 imágenes como máximo')

  session.dirty = false
  open().legend = false
  switchEmbeddedPhase(embeddedPhaseBoards()[0]!)
  expect([phaseIndexOf(open()), session.dirty]).toEqual([0, false])
  expect(embeddedPhaseBoards()[1]!.legend).toBe(false)
  deleteOpenPhase()
  expect([toast(), indices(), phaseIndexOf(open()), session.dirty]).toEqual([
    'Pizarra 1 borrada',
    [1],
    1,
    true,
  ])
  deleteOpenPhase()
  expect(indices()).toEqual([1])
})

test('only boards that were changed, or were unsaved before, are kept as unsaved work', () => {
  const list = [0, 1, 2, 3].map(n => ({ n, board: board(`b${n}`), unsaved: n === 3 }))
  loadEmbeddedPhases(list, 0, [], 'Centros')
  const kept = () => unsavedPhases().map(({ n }) => n)
  switchEmbeddedPhase(embeddedPhaseBoards()[1]!)
  expect(kept()).toEqual([3])
  open().grid = 2
  expect(kept()).toEqual([1, 3])
  setExportOverrides({ bg: 'light' })
  expect(kept()).toEqual([0, 1, 2, 3])
})

test('if the planner sends a board and a photo with the same index, the board replaces the photo', () => {
  openExercise([0, 1], 2, [1])
  expect([toast(), embeddedExercise.fotos]).toEqual([
    'Pizarra 2 creada: al guardar sustituirá a la foto que tenía en Norba',
    [],
  ])
})

test('a deleted board stays deleted when the unsaved work is opened again, until a new one takes its place', () => {
  openExercise([0, 1])
  open().grid = 2
  switchEmbeddedPhase(embeddedPhaseBoards()[1]!)
  deleteOpenPhase()
  const kept = () => unsavedPhases().map(({ n, board }) => [n, !!board])
  // The page is killed twice. Each time, it opens again with its unsaved work.
  for (const _ of ['killed', 'killed again']) {
    expect(kept()).toEqual([
      [0, true],
      [1, false],
    ])
    loadEmbeddedPhases(unsavedPhases(), 0, [], 'Centros')
    expect(indices()).toEqual([0])
  }
  addEmbeddedPhase()
  expect(kept()).toEqual([
    [0, true],
    [1, true],
  ])
})

test('export choices for an exercise are kept in each of its boards; invalid ones are ignored', () => {
  openExercise([0, 1])
  expect(hasExportOverrides()).toBe(false)
  setExportOverrides({ zoom: true })
  setExportOverrides({ legPos: 'tr' })
  expect(embeddedPhaseBoards().map(({ expo }) => expo)).toEqual(Array(2).fill({ zoom: true, legPos: 'tr' }))
  open().expo = { width: 1e9, header: 'sí', bg: 'light' } as never
  expect(exportOptions()).toMatchObject({ bg: 'light', zoom: true, legPos: 'tr', header: false })
  expect(exportOptions()).not.toHaveProperty('width')
})

test('what is drawn while pictures are painted goes to the planner too', async () => {
  const postMessage = vi.fn()
  vi.stubGlobal('window', { parent: { postMessage } })
  vi.stubGlobal('location', {})
  openExercise([0, 1])
  paint.mockImplementationOnce(async () => {
    open().legend = false
    return { toDataURL: () => '' }
  })
  expect(await saveToPlanner()).toBe(true)
  const [save, close] = postMessage.mock.calls.map(([message]) => message)
  expect(save.fases.map(({ board }: { board: Board }) => board.legend)).toEqual([false, true])
  expect([paint.mock.calls.length, close.type]).toEqual([4, 'close'])
  vi.unstubAllGlobals()
})
