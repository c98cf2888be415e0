import { expect, test } from 'vitest'
import { isValidId, normalizeImportedBoard } from './import-board.ts'

test.each([
  ['a', true],
  ['__proto__', true],
  ['x'.repeat(81), false],
  ['dos palabras', false],
  ['a/b', false],
  [7, false],
])('id %j is valid: %s', (id, valid) => expect(isValidId(id)).toBe(valid))

test.each([null, 'texto', [], {}, { id: '' }, { id: null }])('%j is no board', value =>
  expect(normalizeImportedBoard(value)).toBeNull(),
)

test('an imported board keeps valid and unknown fields, and loses invalid ones', () => {
  const thumb = 'data:image/jpeg;base64,AAAA'
  const sound = { id: 'a', title: 'T', thumb, folder: 'f', ex: 'e', exN: 2, future: { x: 1 } }
  expect(normalizeImportedBoard(sound)).toMatchObject(sound)

  const odd = normalizeImportedBoard({
    id: 'dos palabras',
    title: 3,
    thumb: 'data:image/png;base64,A A',
    folder: '../x',
    ex: 'a b',
    exN: 2,
    hidden: 'gk',
    sk: { s: 'no' },
    items: [
      { id: 'i', t: 'tok', x: 0, y: 0, color: 'red"/><image href=x onerror=alert(1)>' },
      { t: 'tok' },
      4,
    ],
  })!
  expect(isValidId(odd.id)).toBe(true)
  expect(odd).toMatchObject({ title: 'Pizarra', folder: null, items: [{ id: 'i' }] })
  for (const gone of ['thumb', 'ex', 'exN', 'hidden']) expect(odd).not.toHaveProperty(gone)
  expect(odd.items[0]).not.toHaveProperty('color')
})
