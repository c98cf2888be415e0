import { afterEach, expect, test, vi } from 'vitest'
import { board } from '../../model/test-items.ts'
import { activeCriteria, choose, dismiss, filterBoards, isChosen, noFilter } from './filters.ts'

const at = (...time: [number, number, number, number, number]) => new Date(...time).getTime()

const boards = [
  board('ñu', { updated: at(2025, 2, 12, 0, 0) }),
  board('ojo', { updated: at(2025, 2, 11, 23, 59), view: 'medio', items: [{ id: 'c', t: 'cone' }] }),
  board('Nube', {
    updated: at(2025, 2, 4, 0, 0),
    sk: { v: 1, s: [{}] },
    items: [{ id: 't', t: 'tok', pg: 'p' }],
  }),
  board('árbol', { updated: undefined, view: 'libre', sk: { v: 1, s: [] } }),
]

afterEach(() => vi.useRealTimers())

test.each([
  [[], ['ñu', 'ojo', 'Nube', 'árbol']],
  [['ord:ant'], ['árbol', 'Nube', 'ojo', 'ñu']],
  [['ord:az'], ['árbol', 'Nube', 'ñu', 'ojo']],
  [['mod:hoy'], ['ñu']],
  [['mod:semana'], ['ñu', 'ojo']],
  [
    ['mod:mes', 'mod:'],
    ['ñu', 'ojo', 'Nube', 'árbol'],
  ],
  [
    ['campo:medio', 'campo:libre'],
    ['ojo', 'árbol'],
  ],
  [['cont:sk'], ['Nube']],
  [['cont:cono'], ['ojo']],
  [['cont:pos', 'cont:sk'], ['Nube']],
  [['cont:pos', 'cont:cono'], []],
])('the filter %j shows the boards %j', (options, left) => {
  vi.useFakeTimers({ now: at(2025, 2, 12, 9, 0) })
  let filter = noFilter
  for (const option of options) {
    const [group, value] = option.split(':') as ['campo', string]
    filter = choose(filter, { group, value })
  }
  expect(filterBoards(boards, filter).map(({ id }) => id)).toEqual(left)
})

test('each criterion can be dismissed on its own', () => {
  const criteria = [
    { group: 'campo', value: 'area' },
    { group: 'mod', value: 'mes' },
    { group: 'cont', value: 'sk' },
    { group: 'ord', value: 'az' },
  ] as const
  const all = criteria.reduce(choose, noFilter)
  expect(activeCriteria(all)).toEqual(criteria)
  expect(criteria.every(criterion => isChosen(all, criterion))).toBe(true)
  expect(dismiss(all, criteria[1])).toMatchObject({ mod: '', ord: 'az' })
  expect(activeCriteria(criteria.reduce(dismiss, all))).toEqual([])
})
