import {
  blockSizeBudget,
  LONG_BOARD,
  LONG_BOARDS,
  SMALLEST_PICTURE,
  withFewDecimals,
} from '../../../common/board-sizes.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import { recordOf, type StoredRecord, shortTextOf } from '../../core/base/stored.ts'
import { type Block, type BlockPhase, MAX_PHASES } from '../../core/blocks/block.ts'
import { hasDrawing, isSameDrawing, isSamePicture } from '../../core/blocks/seen-block.ts'
import type { SetBlock } from '../widgets/block-props.ts'
import {
  addPhase,
  newPhase,
  type Slot,
  slotsOf,
  withoutPicture,
  withPhases,
  withPicture,
} from '../widgets/phases.ts'
import { hasWords } from '../widgets/steps.ts'
import type { PhaseBridge, SavedBoard, SavedSlot, SaveOutcome } from './board-messages.ts'
import { boardPartSize, complexImageBudget, sizeBesideBoards, sum } from './budgets.ts'
import { fitImage, type Ladder } from './fit-image.ts'

/** What the board app hands back goes into the Block in one step, or not at all. */

const ADVICE = 'Quita algún elemento o dibujo a mano alzada.'
const BOARDS_TOO_LARGE = `Las pizarras son demasiado grandes para guardarlas. ${ADVICE}`
const BOARD_TOO_LARGE = `La pizarra es demasiado grande para guardarla. ${ADVICE}`
const FAILED = 'No se pudo guardar la imagen de la pizarra.'

const COMPLEX_SLOTS = 1 + MAX_PHASES

export function boardTitle({ name }: Block): string {
  return name.trim() || 'Pizarra'
}

/** The boards of a Block for the board app, which opens on slot `cur`. */
export function buildBoardPhases(block: Block, cur: number, set: SetBlock): PhaseBridge {
  const max = block.cx ? COMPLEX_SLOTS : 2
  const slots = block.cx ? slotsOf(block) : slotsOf(block).slice(0, max)
  const boards = slots.flatMap(({ board }, n) => (board ? [{ n, board: board.board }] : []))
  // The board app skips boards without an id. If such a board doesn't come back, it wasn't deleted.
  const handed = boards.filter(({ board }) => recordOf(board).id).map(({ n }) => n)
  return {
    cur,
    max,
    phases: (block.ph ?? []).map(({ id }) => id),
    list: slots[cur]?.board ? boards : [...boards, { n: cur, board: null }],
    fotos: slots.flatMap(({ img, board }, n) => (img && !board && n !== cur ? [n] : [])),
    onSave: (saved, title) => saveBoards(block, handed, saved, title, set).catch(() => FAILED),
  }
}

async function saveBoards(
  block: Block,
  handed: readonly number[],
  saved: readonly SavedSlot[],
  title: string,
  set: SetBlock,
): SaveOutcome {
  const returned = saved.map(({ n }) => n)
  const boards = compact(saved, LONG_BOARDS)
  const kept = slotsOf(block).filter((_, n) => !returned.includes(n) && !handed.includes(n))
  const free = blockSizeBudget - sum(kept.map(boardPartSize)) - sizeBesideBoards(block) - sizeOf(boards)
  // The new pictures share equally what the boards and the other slots leave.
  const room = Math.min(
    block.cx ? complexImageBudget : blockSizeBudget,
    Math.floor(free / (saved.length || 1)),
  )
  if (room < SMALLEST_PICTURE) return BOARDS_TOO_LARGE

  const slots = slotsOf(block)
  const pictures: Picture[] = []
  for (const [at, { n, image }] of saved.entries()) {
    const img = await fitImage(image, room)
    if (img.length > room) return BOARDS_TOO_LARGE
    const opened = slots[n]?.board
    const back = { v: 1, board: boards[at] } as const
    const board = opened && isSameDrawing({ board: opened }, { board: back }) ? opened : back
    pictures.push({ ...newPhase(block.ph?.[n - 1]?.id), n, img, board })
  }

  // The deleted phases are found again by their ids: another device may have removed one, which shifts those after it.
  const deleted = block.ph?.filter((_, at) => handed.includes(at + 1) && !returned.includes(at + 1)) ?? []
  const name = newName(block, title)
  // A board that was only looked at doesn't replace what another device has drawn meanwhile.
  const put = (current: Block, picture: Picture) => {
    const opened = slots[picture.n]
    const isDrawnHere = opened?.board ? picture.board !== opened.board : hasDrawing(picture)
    const isAsOpened = isSamePicture(slotsOf(current)[currentSlot(current, picture)], opened)
    return isDrawnHere || isAsOpened ? putPicture(current, picture) : current
  }
  set(current => deleted.reduce(clearPhase, pictures.reduce(put, { ...current, ...name })))
}

/** The new content of slot `n` in the form of a phase. It has the id of the slot's phase, or a new one if there is none. */
type Picture = BlockPhase & { n: number }

function putPicture(block: Block, picture: Picture): Block {
  const { ph = [] } = block
  const at = currentSlot(block, picture) - 1
  if (at < 0) return withPicture(block, picture)
  if (ph[at]) return withPhases(block, ph.with(at, withPicture(ph[at], picture)))
  const { n, ...phase } = picture
  return addPhase(block, phase)
}

/** The slot where a picture belongs now. A complex exercise's phases may have moved, so they are found by their ids. */
function currentSlot({ cx, ph = [] }: Block, { n, id }: Picture): number {
  return cx && n ? ph.findIndex(phase => phase.id === id) + 1 || ph.length + 1 : n
}

/**
 * Removes a phase whose board was deleted, unless it has texts. In a normal exercise, it also stays if other phases follow:
 * these are hidden, and the next one would become "Pizarra 2".
 */
function clearPhase(block: Block, { id }: BlockPhase): Block {
  const { ph = [] } = block
  const phases = ph.flatMap((phase, at) => {
    if (phase.id !== id) return [phase]
    return hasWords(phase) || (!block.cx && at < ph.length - 1) ? [withoutPicture(phase)] : []
  })
  return withPhases(block, phases)
}

const ONE_BOARD_LADDER: Ladder = [
  [2000, 0.92],
  [2000, 0.88],
  [2000, 0.84],
  [2000, 0.8],
  [1800, 0.8],
  [1600, 0.8],
  [1600, 0.7],
]
const TIGHT_LADDER: Ladder = [...ONE_BOARD_LADDER, [1400, 0.74], [1200, 0.72], [1000, 0.7]]

/** Stores a board that was edited alone. `set` writes its slot; `room` limits its picture when others share the Block. */
export async function saveOneBoard(
  block: Block,
  saved: SavedBoard,
  title: string,
  room: number | undefined,
  set: SetBlock,
): SaveOutcome {
  const boards = compact([saved], LONG_BOARD)
  const limit = Math.min(room ?? blockSizeBudget, blockSizeBudget - sizeOf(boards))
  const img = await fitImage(saved.image, limit, room === undefined ? ONE_BOARD_LADDER : TIGHT_LADDER).catch(
    () => '',
  )
  if (!img) return FAILED
  if (img.length > limit) return BOARD_TOO_LARGE
  const picture: Slot = { img, board: { v: 1, board: boards[0] } }
  set(current =>
    // An empty pitch doesn't replace what another device has drawn meanwhile.
    current.board && !hasDrawing(picture)
      ? current
      : withPicture({ ...current, ...newName(block, title) }, picture),
  )
}

/** A title that was changed in the board app becomes the exercise's name. */
function newName(block: Block, title: string): { name?: string } {
  const name = shortTextOf(title, 80)
  return ['', boardTitle(block), 'Pizarra sin título'].includes(name) ? {} : { name }
}

/** The boards as they are stored: without what only the board app's library needs, and rounded when they are long. */
function compact(saved: readonly SavedBoard[], roundAbove: number): StoredRecord[] {
  const boards = saved.map(({ board: { thumb, example, ...board } }) => board)
  return sizeOf(boards) <= roundAbove ? boards : withFewDecimals(boards)
}

function sizeOf(boards: readonly StoredRecord[]): number {
  return sum(boards.map(board => stableJson(board).length))
}
