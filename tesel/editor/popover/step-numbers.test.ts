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
  ['later steps move along', [1, 2, 3], 1, 3, [1, 3, 4]],
  ['later steps move back, too', [1, 3, 4], 1, 2, [1, 2, 3]],
  ['no number falls below the place of its step', [1, 2, 3], 0, 0, [1, 2, 3]],
  ['earlier steps make room', [5, 6, 7], 1, 5, [4, 5, 6]],
  ['the last step stays below 100', [97, 98, 99], 0, 98, [97, 98, 99]],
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
