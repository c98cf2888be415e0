import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { boardContext } from './context.ts'
import { readDraft, saveDraft } from './draft.ts'
import { renderHooks, scheduleLiveRender } from './render-hooks.ts'
import { session } from './session.ts'
import { boardStore } from './store.ts'
import type { Board, SketchStroke, TokenItem } from './types.ts'
import { showToast, uiStore } from './ui-store.ts'
import { pushUndo, redo, undo } from './undo.ts'

const token = (id: string): TokenItem => ({ id, t: 'tok', kind: 'gk', color: '#F2C230', x: 0, y: 0, rot: 90 })
const stroke: SketchStroke = { id: 's', t: 'pen', c: 'auto', p: [0, 0] }
let board: Board

beforeEach(() => {
  vi.useFakeTimers()
  board = { id: 'b', title: '', view: 'area', items: [token('a')], legend: true, created: 0, updated: 0 }
  boardContext.board = board
  Object.assign(session, { undoS: [], redoS: [], dirty: false, sel: null, multi: [], popCk: false })
})

afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
  vi.restoreAllMocks()
  boardContext.board = null
})

test('undo and redo go back and forth; after a new change there is nothing to redo', () => {
  pushUndo()
  Object.assign(board, { items: [token('a'), token('b')], grid: 5, hidden: ['rv'] })
  Object.assign(session, { sel: 'b', multi: ['a', 'b'], popCk: true })
  undo()
  expect(board).toEqual({ ...board, items: [token('a')], hidden: [] })
  expect(board).not.toHaveProperty('grid')
  expect([session.sel, session.multi, session.popCk]).toEqual([null, ['a'], false])
  redo()
  expect([board.items.length, board.grid, board.hidden]).toEqual([2, 5, ['rv']])
  undo()
  pushUndo()
  expect(session.redoS).toEqual([])
})

test('undo changes the sketch only in steps that were recorded with it', () => {
  const sketched = vi.spyOn(renderHooks, 'renderSk')
  pushUndo(true)
  board.sk = { v: 1, s: [stroke] }
  pushUndo()
  board.legend = false
  undo()
  expect([board.legend, board.sk?.s.length]).toEqual([true, 1])
  expect(sketched).not.toHaveBeenCalled()
  undo()
  expect(board).not.toHaveProperty('sk')
  redo()
  expect(board.sk).toEqual({ v: 1, s: [stroke] })
})

test('the last hundred steps are kept; without steps, undo and redo do nothing', () => {
  undo()
  redo()
  expect(session.dirty).toBe(false)
  for (let i = 0; i <= 100; i++) {
    board.title = 'untouched'
    board.legend = i % 2 === 0
    pushUndo()
  }
  expect(session.undoS).toHaveLength(100)
  for (let i = 0; i < 150; i++) undo()
  expect(board).toMatchObject({ title: 'untouched', legend: false })
})

test('the draft is written soon after a change, even while others follow', async () => {
  const set = vi.spyOn(boardStore, 'set')
  for (let i = 0; i < 5; i++) {
    pushUndo()
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(set).toHaveBeenCalledTimes(1)
  ;(board.items[0] as TokenItem).x = 7
  await vi.runAllTimersAsync()
  expect(set).toHaveBeenCalledTimes(2)
  expect(await readDraft()).toMatchObject({ board, dirty: true })

  session.dirty = false
  await saveDraft()
  await boardStore.set('draft', { board: { id: 'b', items: [{ id: 'x', t: 'tok' }, token('a')] }, dirty: 1 })
  expect(await readDraft()).toMatchObject({ board: { items: [token('a')] }, dirty: false })
  await boardStore.set('draft', { board: { id: 'b' } })
  expect(await readDraft()).toBeUndefined()
})

test('live renders run once a frame, for the last target; a full render cancels them', () => {
  const frames = vi.fn((run: FrameRequestCallback) => setTimeout(run, 16) as unknown as number)
  vi.stubGlobal('requestAnimationFrame', frames)
  vi.stubGlobal('cancelAnimationFrame', clearTimeout)
  const live = vi.spyOn(renderHooks, 'renderLive')
  scheduleLiveRender('a')
  scheduleLiveRender('b')
  vi.advanceTimersByTime(16)
  expect(live.mock.calls).toEqual([['b']])
  scheduleLiveRender('c')
  pushUndo()
  undo()
  vi.advanceTimersByTime(50)
  expect(live).toHaveBeenCalledTimes(1)
  vi.unstubAllGlobals()
})

test('a second toast shows for its own full time', () => {
  showToast('uno')
  vi.advanceTimersByTime(1000)
  showToast('dos')
  vi.advanceTimersByTime(2599)
  expect(uiStore.getState()).toMatchObject({ toastMsg: 'dos', toastOn: true })
  vi.advanceTimersByTime(1)
  expect(uiStore.getState().toastOn).toBe(false)
})
