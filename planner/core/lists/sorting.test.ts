import { expect, test } from 'vitest'
import { normalizeSort, type Sortable, sortItems } from './sorting.ts'

const names = (items: Sortable[]) => items.map(item => item.name).join(' ')

test('sorting by hand: new items come first, then the others by their positions', () => {
  const items = [
    { name: 'mo1', mo: 1, savedAt: 9 },
    { name: 'old', savedAt: 100 },
    { name: 'mo0', mo: 0 },
    { name: 'new', savedAt: 200 },
  ]
  expect(names(sortItems({ k: 'manual', d: 'desc' }, items))).toBe('new old mo0 mo1')
})

test.each([
  ['name', 'asc', 'agil Ágil Ñu zorro'],
  ['name', 'desc', 'zorro Ñu agil Ágil'],
  ['team', 'asc', 'zorro Ágil agil Ñu'],
  ['team', 'desc', 'agil Ñu Ágil zorro'],
  ['date', 'desc', 'agil zorro Ñu Ágil'],
  ['total', 'asc', 'Ñu zorro agil Ágil'],
  ['mod', 'desc', 'agil zorro Ñu Ágil'],
  ['mod', 'asc', 'Ágil Ñu zorro agil'],
] as const)('sorting by %s, %s', (k, d, expected) => {
  const items = [
    { name: 'Ágil', savedAt: 1, team: 'Juvenil', total: 50 },
    { name: 'zorro', savedAt: 3, team: 'Alevín', total: 9 },
    { name: 'agil', savedAt: 4, date: '2026-01-02', total: 10 },
    { name: 'Ñu', savedAt: 2 },
  ]
  expect(names(sortItems({ k, d }, items))).toBe(expected)
})

test('what a stored sort order lacks is taken from the default one', () => {
  expect(normalizeSort({ ex: { k: 'name' } })).toEqual({
    tr: { k: 'manual', d: 'asc', f: true },
    ex: { k: 'name', d: 'asc', f: true },
    fv: { k: 'manual', d: 'asc', f: false },
  })
})
