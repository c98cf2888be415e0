import { expect, test } from 'vitest'
import { boardContext } from '../model/context.ts'
import type { Board } from '../model/types.ts'
import { addSketchStroke, redoSketch, sketchStrokes, undoSketch } from './sketch-strokes.ts'

test('the sketch goes a hundred steps back, and leaves nothing on the board when it is gone', () => {
  const board = { id: 'b', items: [] } as unknown as Board
  boardContext.board = board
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
