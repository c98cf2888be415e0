import { expect, test } from 'vitest'
import { normaliseHeaderPrefs } from './session-header-fields.ts'

test.each([
  [undefined, []],
  ['x', []],
  [{ team: 'no' }, []],
  [{ date: false, team: 'no', other: false }, ['date']],
])('the stored preferences %j switch off %j', (stored, off) => {
  const fields = Object.entries(normaliseHeaderPrefs(stored))
  expect(fields).toHaveLength(7)
  expect(fields.filter(([, on]) => !on).map(([key]) => key)).toEqual(off)
})
