import { afterEach, expect, test, vi } from 'vitest'
import { blockGroupsState, saveFoldedGroups, setBlockGroupsState } from './block-groups.ts'
import { defaultMinutes, startViewOf } from './prefs.ts'

afterEach(() => vi.unstubAllGlobals())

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

test('the groups are closed only when all are folded', () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  expect(blockGroupsState()).toBe('open')
  setBlockGroupsState('closed')
  expect(blockGroupsState()).toBe('closed')
  saveFoldedGroups({ calentamiento: true, fisico: true, principal: true, calma: false })
  expect(blockGroupsState()).toBe('open')
})
