import { expect, test } from 'vitest'
import { isLoaded, loadKey, markLoaded, resetLoaded } from './loading-gate.ts'

test('a load is complete when both its club and its data have arrived; another load starts anew', () => {
  const [own, other] = [loadKey('A', 'A'), loadKey('B', 'A')]
  markLoaded(own, 'club')
  markLoaded(other, 'datos')
  expect(isLoaded(other)).toBe(false)
  markLoaded(other, 'club')
  expect([isLoaded(other), isLoaded(own)]).toEqual([true, false])
  resetLoaded()
  expect(isLoaded(other)).toBe(false)
})
