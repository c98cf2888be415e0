import { afterEach, expect, test, vi } from 'vitest'
import { readRecoverySnapshot, recoveryKey, saveRecoverySnapshot } from './editor-handover.ts'

const TREE = 'data/users/u1/a_u1_plan'

afterEach(() => vi.unstubAllGlobals())

test('unsaved work is kept for each editor and profile; what cannot be gone on with is removed', () => {
  const local = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => local.get(key) ?? null,
    setItem: (key: string, value: string) => local.set(key, value),
    removeItem: (key: string) => local.delete(key),
  })
  const snapshot = { id: '', name: 'Entrenamiento sin nombre', state: { title: '' }, at: 5 }
  saveRecoverySnapshot('tr', TREE, snapshot)
  expect([...local.keys()]).toEqual([`velmar-norba-rec-tr-${TREE}`])
  expect(readRecoverySnapshot('tr', TREE)).toEqual(snapshot)
  expect(readRecoverySnapshot('ex', TREE)).toBeUndefined()
  for (const broken of ['{', '{"id":"t1"}']) {
    local.set(recoveryKey('ex', TREE), broken)
    expect(readRecoverySnapshot('ex', TREE)).toBeUndefined()
    expect(local.size).toBe(1)
  }
})

test.each([
  ['the device is full', 'poco', 1],
  ['it is too large for any device, which is known without its text', 'x'.repeat(6_000_000), 0],
])('no older snapshot stays behind when %s', (_, img, tries) => {
  const setItem = vi.fn(() => {
    throw new Error('QuotaExceededError')
  })
  const removeItem = vi.fn()
  vi.stubGlobal('localStorage', { setItem, removeItem })
  saveRecoverySnapshot('tr', TREE, { id: '', name: '', state: { blocks: [{ img }] }, at: 5 })
  expect(setItem).toHaveBeenCalledTimes(tries)
  expect(removeItem).toHaveBeenCalledWith(recoveryKey('tr', TREE))
})
