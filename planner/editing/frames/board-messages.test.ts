import { expect, test } from 'vitest'
import { readBoardPrefs, readSavedSlots } from './board-messages.ts'

test('incomplete boards are ignored when the board app returns them', () => {
  const whole = (n: unknown) => ({ n, board: { id: 'a' }, image: 'png' })
  const broken = [null, whole('0'), whole(-1), { ...whole(0), image: 7 }, { ...whole(0), board: null }]
  expect(readSavedSlots([...broken, ...[0, 1, 2, 3, 4].map(whole)])).toEqual([0, 1, 2, 3, 4].map(whole))
})

test('only the first twenty small preferences are kept', () => {
  const small = Array.from({ length: 25 }, (_, at) => [`p${at}`, [true, at, 'x'.repeat(20)][at % 3]])
  const prefs = { long: 'x'.repeat(21), object: {}, none: null, ...Object.fromEntries(small) }
  expect(Object.entries(readBoardPrefs(prefs))).toEqual(small.slice(0, 20))
})
