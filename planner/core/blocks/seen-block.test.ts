import { expect, test } from 'vitest'
import { mergeFields } from '../trees/list-changes.ts'
import { type Block, newBlock, normalizePhase } from './block.ts'
import { seenBlock } from './seen-block.ts'

const aBlock = (drawn: Partial<Block>): Block => ({ ...newBlock('principal', 10), id: 'b', ...drawn })
const aPhase = (id: string) => normalizePhase({ id, img: id }, 0)
const board = (item: string) => ({ v: 1, board: { items: [item] } }) as const

// Four versions of the exercise follow each name: as this device had read it, as it is stored now, as this device has
// changed it, and as the merge must make it.
test.each<[string, Partial<Block>, Partial<Block>, Partial<Block>, Partial<Block>]>([
  [
    'a board only repainted on this device does not replace one that another device has changed',
    { img: 'a', board: board('a') },
    { img: 'b', board: board('b') },
    { img: 'a again', board: board('a') },
    { img: 'b', board: board('b') },
  ],
  [
    'a board changed on this device replaces the stored board and picture, even if its picture is as before',
    { img: 'a', board: board('a') },
    { img: 'b', board: board('b') },
    { img: 'a', board: board('c') },
    { img: 'a', board: board('c') },
  ],
  [
    'a repainted picture replaces the old one of the same board',
    { img: 'a', board: board('a') },
    { img: 'a', board: board('a') },
    { img: 'a again', board: board('a') },
    { img: 'a again', board: board('a') },
  ],
  [
    'a blank board added on this device does not replace one that another device has drawn',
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
    'a new photo replaces a board, even if the exercise has a hidden physical sheet',
    { img: 'a', lam: '{}' },
    { img: 'b', board: board('b'), lam: '{}' },
    { img: 'c', lam: '{}' },
    { img: 'c', board: undefined },
  ],
  [
    'if both devices have added a second board, that of this device is kept',
    {},
    { ph: [aPhase('a')] },
    { ph: [aPhase('b')] },
    { ph: [aPhase('b')] },
  ],
  [
    'a blank second board does not replace the one that another device has added',
    {},
    { ph: [aPhase('a')] },
    { ph: [{ ...aPhase('b'), board: { v: 1, board: { items: [] } } }] },
    { ph: [aPhase('a')] },
  ],
])('%s', (_, seen, stored, made, merged) => {
  const [asSeen, asStored, asMade] = [seen, stored, made].map(aBlock) as [Block, Block, Block]
  expect(mergeFields(asStored, seenBlock(asSeen, asStored, asMade), asMade)).toMatchObject(merged)
})
