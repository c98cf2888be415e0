import { expect, test } from 'vitest'
import { placesInOrder } from './block-places.ts'

test.each([
  ['new ones are counted', [undefined, undefined, undefined], [0, 1, 2]],
  ['one that is gone moves nobody', [0, 2, 3], [0, 2, 3]],
  ['one more goes between its neighbours', [0, undefined, 1, undefined], [0, 0.5, 1, 2]],
  ['the last moved to the front', [3, 0, 1, 2], [-0.5, 0, 1, 2]],
  ['the first moved to the end', [1, 2, 0], [1, 2, 3]],
  ['two devices have used the same number', [0, 1, 1, 2], [0, 0.5, 1, 2]],
])('%s', (_, before, after) => expect(placesInOrder(before)).toEqual(after))
