import { expect, test } from 'vitest'
import { withFields } from '../trees/list-changes.ts'
import { type Block, newBlock, normalizePhase } from './block.ts'
import { seenBlock } from './seen-block.ts'

const aBlock = (drawn: Partial<Block>): Block => ({ ...newBlock('principal', 10), id: 'b', ...drawn })
const aPhase = (id: string) => normalizePhase({ id, img: id }, 0)
const board = (item: string) => ({ v: 1, board: { items: [item] } }) as const

test.each<[string, Partial<Block>, Partial<Block>, Partial<Block>, Partial<Block>]>([
  [
    'a board that was only painted again leaves the one that was changed there, with its picture',
    { img: 'a', board: board('a') },
    { img: 'b', board: board('b') },
    { img: 'a again', board: board('a') },
    { img: 'b', board: board('b') },
  ],
  [
    'a board that was changed here replaces it, with its picture though that looks as before',
    { img: 'a', board: board('a') },
    { img: 'b', board: board('b') },
    { img: 'a', board: board('c') },
    { img: 'a', board: board('c') },
  ],
  [
    'a picture that was made anew replaces that of the same board',
    { img: 'a', board: board('a') },
    { img: 'a', board: board('a') },
    { img: 'a again', board: board('a') },
    { img: 'a again', board: board('a') },
  ],
  [
    'a blank board takes no place of a drawn one',
    { img: '' },
    { img: 'b', board: board('b') },
    { img: 'blank', board: { v: 1, board: { items: [] } } },
    { img: 'b', board: board('b') },
  ],
  [
    'a new photo replaces a board',
    { img: 'a' },
    { img: 'b', board: board('b') },
    { img: 'c' },
    { img: 'c', board: undefined },
  ],
  [
    'so it does where a sheet waits unseen',
    { img: 'a', lam: '{}' },
    { img: 'b', board: board('b'), lam: '{}' },
    { img: 'c', lam: '{}' },
    { img: 'c', board: undefined },
  ],
  [
    'a normal exercise has one second board',
    {},
    { ph: [aPhase('a')] },
    { ph: [aPhase('b')] },
    { ph: [aPhase('b')] },
  ],
  [
    'a blank one takes no place of that either',
    {},
    { ph: [aPhase('a')] },
    { ph: [{ ...aPhase('b'), board: { v: 1, board: { items: [] } } }] },
    { ph: [aPhase('a')] },
  ],
])('%s', (_, seen, stored, made, merged) => {
  const [was, there, is] = [seen, stored, made].map(aBlock) as [Block, Block, Block]
  expect(withFields(there, seenBlock(was, there, is), is)).toMatchObject(merged)
})
