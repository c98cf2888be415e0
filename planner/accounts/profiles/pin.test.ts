import { expect, test } from 'vitest'
import { checkPin, newPinHash, registerPinFailure } from './pin.ts'

test('a PIN matches only its own hash, in each format that any version of the app has stored', async () => {
  const kept = await newPinHash('0042')
  expect(await checkPin('0042', kept)).toBe(true)
  expect(await checkPin('42', kept)).toBe(false)
  const plain = 'f7d5151bda88c2ba61d3519f89dd69874fef4e9f01935767f5815c7f217a1b67'
  const salted = 'ae4528a576cf4f57345641f6057023b4cd0731eb6ccae6866993ed1792ae2427'
  expect(await checkPin('1234', { pin: plain })).toBe(true)
  expect(await checkPin('0042', { salt: 'abcd1234', pin: salted })).toBe(true)
  expect(await checkPin('1234', { salt: 'k', pin: 'f95176532' })).toBe(true)
  expect(await checkPin('0042', { salt: 'abcd1234', pin: 'f-1473594887' })).toBe(true)
  expect(await checkPin('0043', { salt: 'abcd1234', pin: 'f-1473594887' })).toBe(false)
  expect(await checkPin('', { salt: 'k', pin: '' })).toBe(false)
})

test('after every fifth wrong PIN, the user has to wait for half a minute', () => {
  let attempts = { fails: 0, until: 0 }
  const fail = () => {
    attempts = registerPinFailure(attempts, 1000)
    return attempts
  }
  for (const fails of [1, 2, 3, 4]) expect(fail()).toEqual({ fails, until: 0 })
  expect(fail()).toEqual({ fails: 0, until: 31_000 })
  expect(fail()).toEqual({ fails: 1, until: 31_000 })
})
