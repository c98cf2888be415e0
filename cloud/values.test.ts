import { expect, test } from 'vitest'
import { checkDocument, toFields } from './values.ts'

const PARENT = 'projects/p/databases/(default)/documents/data/users/u/plan/saved'

const nested = (levels: number): Record<string, unknown> => ({ a: levels > 1 ? nested(levels - 1) : 1 })

test.each([
  ['a list in a record in a list', 't1', { a: [{ b: [1] }] }, true],
  ['a list in a list', 't1', { a: [[1]] }, false],
  ['20 levels', 't1', nested(20), true],
  ['21 levels', 't1', nested(21), false],
  // The path, the field's name and the document itself take 78 bytes.
  ['1 MiB in all', 't1', { a: 'x'.repeat(1_048_576 - 78) }, true],
  ['a byte more than 1 MiB', 't1', { a: 'x'.repeat(1_048_576 - 77) }, false],
  ['an empty field name', 't1', { a: { '': 1 } }, false],
  ['a field name that the service reserves', 't1', { __name__: 1 }, false],
  ['an id that the service reserves', '__t1__', { a: 1 }, false],
  ['an id that means the folder above', '..', { a: 1 }, false],
])('a document with %s may be stored: $3', (_, id, data, isAllowed) => {
  const check = () => checkDocument(`${PARENT}/${id}`, toFields(data))
  if (isAllowed) expect(check).not.toThrow()
  else expect(check).toThrow(expect.objectContaining({ status: 'INVALID_ARGUMENT' }))
})
