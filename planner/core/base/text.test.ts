import { expect, test } from 'vitest'
import { uniqueName } from './text.ts'

test.each([
  ['Rondo', ['rondo'], 'Rondo (2)'],
  ['Rondo (2)', ['Rondo', 'Rondo (2)'], 'Rondo (3)'],
  ['Ágil', ['agil', 'AGIL (2)'], 'Ágil (3)'],
  ['(3)', ['(3)'], '(3) (2)'],
  ['Alevín (2014)', ['Alevín (2014)'], 'Alevín (2014) (2)'],
  [' Nuevo ', ['Rondo'], 'Nuevo'],
  ['  ', ['x'], ''],
])('"%s" beside %j is called "%s"', (name, taken, unique) => {
  const items = taken.map((name, i) => ({ id: `${i}`, name }))
  expect(uniqueName(name, items)).toBe(unique)
})

test('an item may keep its own name', () => {
  expect(uniqueName('Rondo', [{ id: 'a', name: 'Rondo' }], 'a')).toBe('Rondo')
})
