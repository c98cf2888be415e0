import { expect, test } from 'vitest'
import { orderNumbers } from './block-order.ts'

test.each([
  ['new blocks are numbered from 0', [undefined, undefined, undefined], [0, 1, 2]],
  ['the others keep their numbers after a deletion', [0, 2, 3], [0, 2, 3]],
  ['a new block gets a number between its neighbours', [0, undefined, 1, undefined], [0, 0.5, 1, 2]],
  ['only the last block gets a new number when it moves to the front', [3, 0, 1, 2], [-0.5, 0, 1, 2]],
  ['only the first block gets a new number when it moves to the end', [1, 2, 0], [1, 2, 3]],
  ['of two blocks that two devices have numbered alike, one gets a new number', [0, 1, 1, 2], [0, 0.5, 1, 2]],
])('%s', (_, before, after) => expect(orderNumbers(before)).toEqual(after))
