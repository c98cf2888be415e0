import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, aPhase } from '../widgets/test-blocks.ts'
import { blockSize, imageRoom, photoRoom } from './budgets.ts'

const long = (length: number) => 'x'.repeat(length)
/** Ten characters when stored. */
const board = { v: 1, board: { id: 'a' } } as const

test('a Block’s size is that of its pictures, its boards and the texts of its phases', () => {
  const ph = [aPhase('a', { img: long(200), board, text: long(3000) })]
  expect(blockSize(aBlock({ img: long(40_000), board, text: long(7), ph }))).toBe(43_220)
})

test.each<[string, Partial<Block>, number, number | undefined]>([
  ['a lone picture', { img: long(9) }, 0, undefined],
  ['the first of two', { img: long(9), ph: [aPhase('a', { img: long(19_190), board })] }, 0, 800_000],
  ['the first beside a huge one', { ph: [aPhase('a', { img: long(900_000) })] }, 0, 0],
  ['the second of two', { img: long(9) }, 1, undefined],
  ['a phase', { cx: true, ph: [aPhase('a')] }, 1, 194_560],
  ['a phase beside a large one', { cx: true, img: long(719_200), ph: [aPhase('a', { board })] }, 1, 100_000],
])('room for %s', (_, fields, n, room) => {
  expect(imageRoom(aBlock(fields), n)).toBe(room)
})

test('a photo may take all the room that the other slots leave', () => {
  const block = aBlock({ img: long(800_000), board })
  expect([photoRoom(block, 0), photoRoom(block, 1)]).toEqual([819_200, 19_190])
})
