import { expect, test } from 'vitest'
import { aBlock } from '../widgets/test-blocks.ts'
import { offeredCategories, toggleCategory, withTicked } from './block-categories.ts'
import { readOwnLists } from './own-lists.ts'

test.each([
  [['Pies'], 'Manos', 'Alto', ['Pies', 'Manos', 'Manos › Alto']],
  [['Manos', 'Manos › Alto'], 'Manos', 'Alto', ['Manos']],
  [['Manos', 'Manos › Alto', 'Manos libres'], 'Manos', undefined, ['Manos libres']],
])('in %j, toggling %s › %s leaves %j', (cats, category, sub, after) => {
  expect(toggleCategory(aBlock({ cats }), category, sub).cats).toEqual(after)
})

test('the coach’s own categories are listed after the built-in ones, but not for physical exercises', () => {
  const own = readOwnLists({ cats: ['Reflejos'], subs: { Reflejos: ['Cerca'] } })
  expect([...offeredCategories(aBlock(), own)].at(-1)).toEqual(['Reflejos', ['Cerca']])
  const physical = offeredCategories(aBlock({ type: 'fisico' }), own)
  expect([...physical.values()].map(zones => zones.length)).toEqual([4, 4, 4, 4, 4, 4])
})

test('the categories of a Block are listed, even if the coach has deleted them since', () => {
  const offered = new Map([['Manos', ['Alto']]])
  const block = aBlock({ cats: ['Manos', 'Manos › Bajo', 'Reflejos', 'Reflejos › Cerca'] })
  expect([...withTicked(offered, block.cats)]).toEqual([
    ['Manos', ['Alto', 'Bajo']],
    ['Reflejos', ['Cerca']],
  ])
})
