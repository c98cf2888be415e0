import { expect, test } from 'vitest'
import { makeId } from './records.ts'

test('makes ids that can stand in markup, addresses and file names', () => {
  const ids = Array.from({ length: 200 }, makeId)
  expect(new Set(ids).size).toBe(200)
  for (const id of ids) expect(id).toMatch(/^[0-9a-z]{10}$/)
})
