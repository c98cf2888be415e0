import { expect, test } from 'vitest'
import { defaultMinutes, startViewOf } from './prefs.ts'

test('a profile starts in the view it chose', () => {
  expect(
    [undefined, {}, { prefs: { tab: 'ex' as const } }, { prefs: { tab: 'fv' as const } }].map(startViewOf),
  ).toEqual(['dash', 'dash', 'exlist', 'favs'])
})

test.each([
  ['15', 15],
  ['999', 180],
  ['-4', 0],
  ['x', 0],
  [undefined, 0],
])('minutes typed as %s are %i', (dur, minutes) => expect(defaultMinutes({ dur })).toBe(minutes))
