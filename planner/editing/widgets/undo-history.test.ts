import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createUndoHistory } from './undo-history.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** An editor of one number. */
function counter() {
  let value = 0
  const show = (state: number) => {
    value = state
  }
  const history = createUndoHistory<number>(0, show, (before, after) => `${before}→${after}`)
  const type = (...states: number[]) => {
    for (const state of states) {
      vi.advanceTimersByTime(899)
      show(state)
      history.record(state)
    }
  }
  const steps = (...states: number[]) => {
    for (const state of states) {
      type(state)
      vi.advanceTimersByTime(900)
    }
  }
  return { type, steps, value: () => value, controls: history.controls.getState, amend: history.amend }
}

test('a burst of edits is one step, which can be undone before the pause that ends it', () => {
  const { type, value, controls } = counter()
  type(1, 2, 3)
  expect(controls()).toMatchObject({ canUndo: true, recent: [] })
  controls().undo()
  expect([value(), controls().canUndo]).toEqual([0, false])
  controls().redo()
  expect([value(), controls().recent]).toEqual([3, ['0→3']])
})

test('edits that end where they began make no step; any others leave nothing to redo', () => {
  const { type, steps, controls } = counter()
  steps(1)
  controls().undo()
  type(5)
  steps(0)
  expect(controls()).toMatchObject({ canUndo: false, canRedo: true })
  steps(2)
  expect(controls()).toMatchObject({ canUndo: true, canRedo: false })
})

test('a jump goes back several steps, which are redone one by one', () => {
  const { steps, value, controls } = counter()
  steps(1, 2, 3, 4, 5, 6)
  expect(controls().recent).toEqual(['5→6', '4→5', '3→4', '2→3', '1→2'])
  controls().jump(2)
  expect(value()).toBe(3)
  controls().redo()
  expect([value(), controls().recent[0]]).toEqual([4, '3→4'])
})

test('the last fifty steps are kept, and amending them adds none', () => {
  const { steps, value, controls, amend } = counter()
  steps(...Array.from({ length: 51 }, (_, index) => index + 1))
  amend(state => state + 100)
  while (controls().canUndo) controls().undo()
  expect(value()).toBe(101)
})
