import { expect, test } from 'vitest'
import { withoutChange } from './entries.ts'

test.each([
  ['a renamed entry gets its name back', 'A X', 'B', 'A B'],
  ['a new entry is removed', 'A X', '', 'A'],
  ['of two entries with the same name, only the edited one changes', 'X X', 'B', 'X B'],
  ['an entry that has moved is found by its name', 'X C', 'B', 'B C'],
  ['if the entry is gone, the others stay', 'A C', '', 'A C'],
])('undo: %s', (_, names, before, expected) => {
  const list = names.split(' ').map(n => ({ n }))
  const undone = withoutChange(list, {
    position: 1,
    before: before ? { n: before } : undefined,
    after: { n: 'X' },
  })
  expect(undone.map(({ n }) => n).join(' ')).toBe(expected)
})
