import { expect, test } from 'vitest'
import { path } from './path-data.ts'

test('writes path numbers short, and never one that is none', () => {
  expect(path`M${1.23456} ${-0.001}L${Number.NaN} ${2}Z`).toBe('M1.23 0L0 2Z')
})
