import { afterEach, expect, test, vi } from 'vitest'
import { blockGroupsState, saveFoldedGroups, setBlockGroupsState } from './block-groups.ts'

afterEach(() => vi.unstubAllGlobals())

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
