import { expect, test } from 'vitest'
import { aBlock } from '../../widgets/test-blocks.ts'
import { type DropTarget, withBlockMoved, withCopy } from './block-list.ts'

const blocks = [
  aBlock({ id: 'a', type: 'calentamiento', xid: 'x1' }),
  aBlock({ id: 'b' }),
  aBlock({ id: 'c' }),
]

test.each<[string, DropTarget, string]>([
  ['a', { id: 'b', before: false }, 'b principal, a principal, c principal'],
  ['c', { id: 'a', before: true }, 'c calentamiento, a calentamiento, b principal'],
  ['c', { part: 'fisico' }, 'a calentamiento, c fisico, b principal'],
  ['a', { id: 'gone', before: true }, 'a calentamiento, b principal, c principal'],
])('%s dropped at %j gives "%s"', (id, target, order) => {
  const moved = withBlockMoved(blocks, id, target)
  expect(moved.map(block => `${block.id} ${block.type}`).join(', ')).toBe(order)
})

test('a copy is put right after its block, and is not linked to the library', () => {
  expect(withCopy(blocks, 'a', 'd')[1]).toEqual({ ...blocks[0], id: 'd', xid: undefined })
})
