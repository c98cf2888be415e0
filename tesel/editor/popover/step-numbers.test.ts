import { expect, test } from 'vitest'
import { token } from '../../model/test-items.ts'
import type { TokenItem } from '../../model/types.ts'
import { openTestBoard } from '../items/test-board.ts'
import { setStepNumber, shownStep } from './step-numbers.ts'

/** The positions of one person, showing the given numbers. */
function steps(...shown: number[]): TokenItem[] {
  const tokens = shown.map((pn, i) => token(`t${i}`, { pg: 'p', ps: i + 1, ...(pn !== i + 1 && { pn }) }))
  openTestBoard(tokens)
  return tokens
}

test.each([
  ['the numbers of later steps rise by as much', [1, 2, 3], 1, 3, [1, 3, 4]],
  ['the numbers of later steps fall by as much', [1, 3, 4], 1, 2, [1, 2, 3]],
  ['no number is lower than its step’s place in the order', [1, 2, 3], 0, 0, [1, 2, 3]],
  ['earlier steps get lower numbers where necessary', [5, 6, 7], 1, 5, [4, 5, 6]],
  ['the number of the last step stays below 100', [97, 98, 99], 0, 98, [97, 98, 99]],
])('changing the number of a step: %s', (_, shown, place, wanted, result) => {
  const tokens = steps(...shown)
  setStepNumber(tokens[place]!, wanted)
  expect(tokens.map(shownStep)).toEqual(result)
})

test('the step number of a person with a single position can be removed', () => {
  const alone = token('a', { pn: 1 })
  setStepNumber(alone, 0)
  expect(alone).not.toHaveProperty('pn')
})
