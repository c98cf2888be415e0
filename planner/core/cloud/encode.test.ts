import { expect, test } from 'vitest'
import { decodeCloudDoc, encodeCloudDoc, normaliseDocPath } from './encode.ts'

const tooLarge = expect.objectContaining({ code: 'velmar/doc-too-large' })

/** Records nested around a number. */
function nest(levels: number): object {
  let value: unknown = 1
  for (let i = 0; i < levels; i++) value = { a: value }
  return value as object
}

test.each([
  ['a list of records with lists', { a: [{ b: [1] }] }, true],
  ['18 records around a number', nest(18), true],
  ['19 records around a number', nest(19), false],
  ['a list in a list', { p: [[1, 2], [3]] }, false],
  ['an empty field name', { matl: { '': 1 } }, false],
  ['a field name that the database reserves', { subs: { __proto: 1, ['__proto__']: ['x'] } }, false],
])('a document with %s reads back as written; stored as plain fields: $2', (_, document, plain) => {
  const stored = encodeCloudDoc(document)
  expect(Object.keys(stored)).toEqual(plain ? Object.keys(document) : ['velmarJson'])
  expect(decodeCloudDoc({ ...stored, velmarAt: 'stamp' })).toEqual(document)
})

test('only what JSON can express is stored', () => {
  const stored = encodeCloudDoc({ a: undefined, b: [undefined, Number.NaN], c: new Date(0) })
  expect(stored).toEqual({ b: [null, null], c: '1970-01-01T00:00:00.000Z' })
  expect(encodeCloudDoc(undefined)).toEqual({})
})

test('a document may take 900,000 bytes, counted as it is stored', () => {
  const rest = 900_000 - '{"t":""}'.length
  expect(encodeCloudDoc({ t: 'x'.repeat(rest) })).toBeDefined()
  expect(() => encodeCloudDoc({ t: 'x'.repeat(rest + 1) })).toThrow(tooLarge)
  expect(encodeCloudDoc({ t: 'é'.repeat(rest / 2) })).toBeDefined()
  expect(() => encodeCloudDoc({ t: `x${'é'.repeat(rest / 2)}` })).toThrow(tooLarge)
  expect(() => encodeCloudDoc({ t: '⚽'.repeat(300_000) })).toThrow(tooLarge)
  expect(encodeCloudDoc({ t: '🧤'.repeat(rest / 4) })).toBeDefined()
  expect(() => encodeCloudDoc({ t: '🧤'.repeat(rest / 4 + 1) })).toThrow(tooLarge)
  // In a document that is stored as one JSON text, each quotation mark takes more room.
  const quotes = '"'.repeat(300_000)
  expect(encodeCloudDoc({ t: quotes })).toBeDefined()
  expect(() => encodeCloudDoc({ t: quotes, p: [[]] })).toThrow(tooLarge)
})

test('a JSON field that is unreadable or not alone is returned as stored; a missing document stays missing', () => {
  expect(decodeCloudDoc({ velmarJson: '{', velmarAt: 1 })).toEqual({ velmarJson: '{' })
  expect(decodeCloudDoc({ velmarJson: '{}', other: 1 })).toEqual({ velmarJson: '{}', other: 1 })
  expect(decodeCloudDoc(undefined)).toBeUndefined()
})

test('a path loses its needless slashes, and an empty one is refused', () => {
  expect(normaliseDocPath('/a//b/')).toBe('a/b')
  expect(() => normaliseDocPath('//')).toThrow('Ruta de documento vacía')
})
