import { expect, test } from 'vitest'
import { mergeEntries, mergeFields, mergeLines, mergeLists, onlyChanges } from './list-changes.ts'

const letters = (text: string) => [...text]

test.each([
  // stored, seen, made, result
  ['abc', 'abc', 'acb', 'acb'],
  ['abd', 'ab', 'abc', 'abdc'],
  ['abc', 'ab', 'nab', 'nabc'],
  ['nab', 'ab', 'axb', 'naxb'],
  ['ac', 'abc', 'abcd', 'acd'],
  ['abcd', 'abc', 'ac', 'acd'],
  ['cabd', 'abc', 'abcx', 'cabdx'],
  ['abcd', 'abc', 'cba', 'cbad'],
  ['abx', 'ab', 'abx', 'abx'],
  ['ab', 'a', 'aa', 'aba'],
  ['', 'ab', 'abc', 'c'],
])('a stored list "%s" with the change from "%s" to "%s" becomes "%s"', (stored, seen, made, result) => {
  expect(mergeLists(letters(stored), letters(seen), letters(made)).join('')).toBe(result)
  const listed = (text: string) => letters(text).map(id => ({ id }))
  // Two entries can't have the same id.
  if (made === 'aa') return
  expect(mergeEntries(listed(stored), listed(seen), listed(made))).toEqual(listed(result))
})

const ana = { n: 'Ana', r: 'Entrenadora', t: '', e: '' }
const luis = { n: 'Luis', r: 'Delegado', t: '', e: '' }
const eva = { n: 'Eva', r: 'Física', t: '600', e: 'eva@ejemplo.es' }

test('people without ids keep the changes of both devices', () => {
  const made = [ana, { ...luis, t: '611' }]
  expect(mergeLists([{ ...ana, e: 'ana@ejemplo.es' }, luis, eva], [ana, luis], made)).toEqual([
    { ...ana, e: 'ana@ejemplo.es' },
    { ...luis, t: '611' },
    eva,
  ])
  expect(mergeLists([{ ...luis, t: '622' }], [ana, luis], made)).toEqual([{ ...luis, t: '611' }])
})

const jon = { n: 'Jon', r: 'Delegado', t: '', e: '' }
const jonWithPhone = { ...jon, t: '600' }
const asDelegate = { ...eva, r: 'Delegado', t: '', e: '' }

test.each([
  ['changed', [asDelegate], [jon], [jonWithPhone], [asDelegate, jonWithPhone]],
  ['removed', [asDelegate], [jon], [], [asDelegate]],
  ['left alone', [asDelegate], [jon, ana], [jon, ana, luis], [asDelegate, luis]],
])(
  'a person %s on this device isn’t mistaken for the one who replaces them on another device',
  (_, stored, seen, made, result) => {
    expect(mergeLists<object>(stored, seen, made)).toEqual(result)
  },
)

test('an entry deleted on another device and changed on this one comes back, with a name or without', () => {
  const slot = { d: [0], a: '18:00', b: '', c: 'Norte', m: [] }
  const later = { ...slot, a: '19:00' }
  expect(mergeLists<object>([], [slot], [later])).toEqual([later])
  expect(mergeLists<object>([], [jon], [jonWithPhone])).toEqual([jonWithPhone])
})

test('an entry without a name, deleted on this device and changed on another, stays: it may be a new one', () => {
  const slot = { d: [0], a: '18:00', b: '', c: 'Norte', m: [] }
  const another = { ...slot, a: '19:00', c: 'Sur' }
  expect(mergeLists<object>([another], [slot], [])).toEqual([another])
  expect(mergeLists<object>([jonWithPhone], [jon], [])).toEqual([])
})

test('a person renamed on this device who is already stored under the new name isn’t listed twice', () => {
  const eva = { ...jon, n: 'Eva' }
  expect(mergeLists([ana, eva, luis], [ana, jon], [ana, eva])).toEqual([ana, eva, luis])
})

test('a person renamed on one device keeps the changes of the other', () => {
  const renamed = { n: 'Jon Pérez' }
  expect(mergeLists([jonWithPhone], [jon], [{ ...jon, ...renamed }])).toEqual([
    { ...jonWithPhone, ...renamed },
  ])
  const changed = { ...jonWithPhone, e: 'jon@ejemplo.es' }
  const others = [eva, luis]
  const stored = [{ ...jonWithPhone, ...renamed }, ...others]
  expect(mergeLists(stored, [jonWithPhone, ...others], [changed, ...others])).toEqual([
    { ...changed, ...renamed },
    ...others,
  ])
})

test('only the changed fields of a record, and of the records in its lists, are taken over', () => {
  interface Team {
    n: string
    ms: { id: string; n: string; a: string }[]
    off?: string[]
  }
  const cycle = { id: 'm1', n: 'Uno', a: '2026-01-01' }
  const seen: Team = { n: 'Juvenil', ms: [cycle] }
  const stored = {
    ...seen,
    ms: [
      { ...cycle, n: 'Base' },
      { ...cycle, id: 'm2' },
    ],
    off: ['2026-01-06'],
  }
  const made = { n: 'Juvenil A', ms: [{ ...cycle, a: '2026-01-08' }], off: ['2026-02-01'] }
  expect(mergeFields(stored, seen, made)).toEqual({
    n: 'Juvenil A',
    ms: [
      { id: 'm1', n: 'Base', a: '2026-01-08' },
      { ...cycle, id: 'm2' },
    ],
    off: ['2026-01-06', '2026-02-01'],
  })
  expect(mergeFields({ ...seen, off: ['x'] }, { ...seen, off: ['x'] }, seen).off).toBeUndefined()
})

test.each([
  ['Saques', 'Saques', 'Blocaje', 'Blocaje'],
  ['Saques\nBlocaje', 'Saques', 'Saques\nCaídas', 'Saques\nBlocaje\nCaídas'],
  ['Saques largos', 'Saques', 'Saques cortos', 'Saques largos\nSaques cortos'],
  ['Saques', '', 'Blocaje', 'Saques\nBlocaje'],
  ['Saques', 'Saques', '', ''],
  ['Saques\nBlocaje', 'Saques', '', 'Blocaje'],
])('a stored note %j with the change from %j to %j becomes %j', (stored, seen, made, result) => {
  expect(mergeLines(stored, seen, made)).toBe(result)
})

test('a change that is kept for later needs only the changed fields', () => {
  const seen = [
    { id: 'a', n: 'A', photo: 'x' },
    { id: 'b', n: 'B', photo: 'y' },
  ]
  const change = onlyChanges(seen, [{ ...seen[0]!, n: 'AA' }, seen[1]!])
  expect(change).toEqual({ seen: [{ id: 'a', n: 'A' }], made: [{ id: 'a', n: 'AA' }] })
  const stored = [{ ...seen[0]!, photo: 'new' }, seen[1]!]
  expect(mergeEntries(stored, change.seen, change.made)).toEqual([
    { id: 'a', n: 'AA', photo: 'new' },
    seen[1],
  ])
})
