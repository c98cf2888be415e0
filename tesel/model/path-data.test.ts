import { expect, test } from 'vitest'
import { path } from './path-data.ts'

test('path numbers have at most two decimals, and NaN becomes 0', () => {
  expect(path`M${1.23456} ${-0.001}L${Number.NaN} ${2}Z`).toBe('M1.23 0L0 2Z')
})
