import { createHash } from 'node:crypto'
import { afterEach, expect, test, vi } from 'vitest'
import { checkPin, hashPin, newPinHash, registerPinFailure, sha256Hex } from './pin.ts'

afterEach(() => vi.unstubAllGlobals())

const HASHES = [
  ['0042', 'abcd1234', 'ae4528a576cf4f57345641f6057023b4cd0731eb6ccae6866993ed1792ae2427'],
  ['1234', '', 'f7d5151bda88c2ba61d3519f89dd69874fef4e9f01935767f5815c7f217a1b67'],
] as const

test.each(HASHES)(
  'the PIN %s with salt "%s", with and without the browser\'s digest',
  async (pin, salt, hash) => {
    expect(await hashPin(pin, salt)).toBe(hash)
    vi.stubGlobal('crypto', {})
    expect(await hashPin(pin, salt)).toBe(hash)
  },
)

test('the own digest agrees with the platform around the block size', () => {
  for (const length of [0, 1, 55, 56, 63, 64, 65, 119, 120, 1000]) {
    const bytes = Uint8Array.from({ length }, (_, i) => (i * 31) % 256)
    expect(sha256Hex(bytes)).toBe(createHash('sha256').update(bytes).digest('hex'))
  }
})

test('a PIN opens its own profile only, whichever way it is kept', async () => {
  const kept = await newPinHash('0042')
  expect(await checkPin('0042', kept)).toBe(true)
  expect(await checkPin('42', kept)).toBe(false)
  expect(await checkPin('1234', { pin: HASHES[1][2] })).toBe(true)
  expect(await checkPin('1234', { salt: 'k', pin: 'f95176532' })).toBe(true)
  expect(await checkPin('0042', { salt: 'abcd1234', pin: 'f-1473594887' })).toBe(true)
  expect(await checkPin('0043', { salt: 'abcd1234', pin: 'f-1473594887' })).toBe(false)
  expect(await checkPin('', { salt: 'k', pin: '' })).toBe(false)
})

test('every fifth wrong PIN makes one wait half a minute', () => {
  let attempts = { fails: 0, until: 0 }
  const fail = () => {
    attempts = registerPinFailure(attempts, 1000)
    return attempts
  }
  for (const fails of [1, 2, 3, 4]) expect(fail()).toEqual({ fails, until: 0 })
  expect(fail()).toEqual({ fails: 0, until: 31_000 })
  expect(fail()).toEqual({ fails: 1, until: 31_000 })
})
