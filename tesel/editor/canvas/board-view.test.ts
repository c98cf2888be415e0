import { expect, test } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { token } from '../../model/test-items.ts'
import { pushUndo, redo, undo } from '../../model/undo.ts'
import { openTestBoard } from '../items/test-board.ts'
import { changeView } from './board-view.ts'

test.each([1, 2, 3, 4, 5, 6])('changing the view loses no items and no sketch (seed %i)', seed => {
  const random = randomNumbers(seed)
  const board = openTestBoard([token('a', { x: 20, y: 70 })], { view: 'tres' })
  const steps = [
    undo,
    redo,
    () => {
      pushUndo()
      board.items.push(token(`t${board.items.length}`, { x: 5, y: 5 }))
    },
    () => {
      board.sk = { v: 1, s: [] }
    },
  ]
  for (let i = 0; i < 300; i++) {
    // In a third of the rounds, one of the four steps comes before the view changes.
    steps[Math.floor(random() * 12)]?.()
    const before = [board.items.map(({ id }) => id), board.sk]
    changeView((['area', 'medio', 'tres'] as const)[Math.floor(random() * 3)]!)
    expect([board.items.map(({ id }) => id), board.sk]).toEqual(before)
  }
})
