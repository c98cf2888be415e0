import { blockSizeBudget } from '../../../common/board-sizes.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import type { Block, BoardAttachment } from '../../core/blocks/block.ts'
import { type Slot, slotsOf } from '../widgets/phases.ts'

/** A Block and its pictures are stored as one document, whose size is limited. All sizes here are characters of text. */

/** How long one picture of a complex exercise may be. */
export const complexImageBudget = 190 * 1024

export function boardPartSize({ img, board }: Slot): number {
  return img.length + (board ? boardSize(board) : 0)
}

export function blockSize(block: Block): number {
  return sum(slotsOf(block).map(boardPartSize)) + sizeBesideBoards(block)
}

/** The size of the phases' texts, and of a physical exercise's sheet: an exercise that moves to another part keeps it. */
export function sizeBesideBoards({ ph = [], lam = '', imgD = '' }: Block): number {
  return sum([lam, imgD, ...ph.map(phase => phase.text)].map(text => text.length))
}

/** The room that phases and a sheet leave for the Block's own picture and board; `undefined` if there are none. */
function mainImageRoom(block: Block): number | undefined {
  return block.ph?.length || block.lam ? photoRoom(block, 0) : undefined
}

/** How long the picture of slot `n` may be; `undefined` if only the size of the whole Block is limited. */
export function imageRoom(block: Block, n: number): number | undefined {
  if (block.cx) return Math.min(complexImageBudget, photoRoom(block, n))
  return n === 0 ? mainImageRoom(block) : undefined
}

/** How long a photo may be that replaces what slot `n` has. */
export function photoRoom(block: Block, n: number): number {
  return Math.max(0, roomBeside(block, slotsOf(block)[n] ?? { img: '' }))
}

export function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, number) => total + number, 0)
}

function roomBeside(block: Block, slot: Slot): number {
  return blockSizeBudget - (blockSize(block) - boardPartSize(slot))
}

/** Remembered, because sizes are asked for at every keystroke. A board is replaced, never changed. */
const boardSizes = new WeakMap<BoardAttachment, number>()

function boardSize(attachment: BoardAttachment): number {
  const size = boardSizes.get(attachment) ?? stableJson(attachment.board).length
  boardSizes.set(attachment, size)
  return size
}
