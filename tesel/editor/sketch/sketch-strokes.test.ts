import { expect, test } from 'vitest'
import { session } from '../../model/session.ts'
import { uiStore } from '../../model/ui-store.ts'
import { closeModal, topModal } from '../dialogs/modal-store.ts'
import { openTestBoard } from '../items/test-board.ts'
import { addSketchStroke, clearSketch, redoSketch, sketchStrokes, undoSketch } from './sketch-strokes.ts'

test('a hundred steps of a sketch can be undone, and an empty sketch is not stored on the board', () => {
  const board = openTestBoard([])
  const draw = (count: number) => {
    for (let i = 0; i < count; i++) addSketchStroke({ id: `s${i}`, t: 'pen', c: 'auto', p: [i, 0] })
  }
  draw(120)
  const all = sketchStrokes()
  for (let i = 0; i < 130; i++) undoSketch()
  expect(sketchStrokes()).toHaveLength(20)
  for (let i = 0; i < 130; i++) redoSketch()
  expect(sketchStrokes()).toBe(all)

  board.sk = undefined
  draw(1)
  undoSketch()
  expect(board).not.toHaveProperty('sk')
})

test('undoing a stroke marks the board as unsaved before the screens are notified', () => {
  openTestBoard([])
  addSketchStroke({ id: 's', t: 'pen', c: 'auto', p: [0, 0] })
  session.dirty = false
  const seen: boolean[] = []
  const stop = uiStore.subscribe(() => seen.push(session.dirty))
  undoSketch()
  stop()
  expect(seen).toEqual([true])
})

test('confirming to clear a sketch does not clear that of a board opened meanwhile', async () => {
  const open = (id: string) => {
    openTestBoard([], { id })
    addSketchStroke({ id: 's', t: 'pen', c: 'auto', p: [0, 0] })
  }
  const answer = async (meanwhile?: () => void) => {
    const cleared = clearSketch()
    meanwhile?.()
    closeModal(topModal()!.id, true)
    await cleared
    return sketchStrokes().length
  }
  open('a')
  expect(await answer(() => open('b'))).toBe(1)
  expect(await answer()).toBe(0)
})
