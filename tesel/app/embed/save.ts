import {
  blockSizeBudget,
  LONG_BOARD,
  LONG_BOARDS,
  SMALLEST_PICTURE,
  withFewDecimals,
} from '../../../common/board-sizes.ts'
import { boardContext } from '../../model/context.ts'
import { renderBoardImage } from '../../model/export-image.ts'
import { deepClone } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { exportOptions } from '../export/options.ts'
import { oneAtATime } from '../one-at-a-time.ts'
import { embeddedExercise, embeddedPhaseBoards, phaseIndexOf } from './exercise.ts'
import { postClose, postToPlanner, type SavedPhase, type ToPlanner } from './messages.ts'

/** Sends the boards and their pictures to the planner, and closes the board app. Returns whether they were sent. */
export const saveToPlanner = oneAtATime(async () => {
  if (!boardContext.board) return false
  try {
    const message = await buildMessage()
    if (typeof message === 'string') {
      showToast(message)
      return false
    }
    session.dirty = false
    renderBoard()
    postToPlanner(message)
    await postClose()
    return true
  } catch {
    showToast('No se ha podido preparar la imagen. Inténtalo de nuevo.')
    return false
  }
})

/** The message for the planner, or a text that says why there can't be one. */
type MessageOrRefusal = Promise<ToPlanner | string>

/** Coaches may go on drawing while pictures are painted: then all are painted again. */
async function buildMessage(): MessageOrRefusal {
  const before = drawn()
  const message = await (embeddedExercise.on ? buildExerciseMessage() : buildBoardMessage())
  return drawn() === before ? message : buildMessage()
}

function drawn(): string {
  const boards = embeddedExercise.on ? embeddedPhaseBoards() : [boardContext.board!]
  return JSON.stringify(boards, (key, value) => (key === 'thumb' ? undefined : value))
}

async function buildExerciseMessage(): MessageOrRefusal {
  const title = boardContext.board!.title || ''
  const options = photoOptions()
  const boards = embeddedPhaseBoards()
  const places = boards.map(phaseIndexOf)
  const copies = boards.map(board => forPlanner({ ...board, title }, options))
  if ((blockSizeBudget - storedSize(copies, LONG_BOARDS)) / copies.length < SMALLEST_PICTURE)
    return 'Las pizarras son demasiado grandes para guardarlas. Quita algún elemento o dibujo a mano alzada.'

  // Pictures wait for their fonts for a limited time. It counts from here, so that all together wait no longer than one.
  const start = Date.now()
  const fases: SavedPhase[] = []
  for (const [i, board] of copies.entries()) {
    const canvas = await renderBoardImage(board, options, session.profile, start)
    fases.push({ n: places[i]!, board: withoutExercise(board), image: canvas.toDataURL('image/png') })
  }
  return { type: 'save', fases, title }
}

async function buildBoardMessage(): MessageOrRefusal {
  const options = photoOptions()
  const board = forPlanner(boardContext.board!, options)
  const canvas = await renderBoardImage(board, options, session.profile)
  const size = storedSize([board], LONG_BOARD)
  // The planner compresses the picture at most to the width of `photoOptions` and quality 0.7, and refuses a board that
  // doesn't fit even then. Only long boards need this check: others leave at least 300 KB for the picture.
  if (size > LONG_BOARD && size + canvas.toDataURL('image/jpeg', 0.7).length > blockSizeBudget)
    return 'La pizarra es demasiado grande para guardarla. Quita algún elemento o dibujo a mano alzada.'
  return { type: 'save', board, image: canvas.toDataURL('image/png'), title: board.title || '' }
}

/** The length of the boards as the planner stores them: with fewer decimals if they are longer than the limit. */
function storedSize(boards: readonly Board[], limit: number): number {
  const size = JSON.stringify(boards).length
  return size <= limit ? size : JSON.stringify(withFewDecimals(boards)).length
}

function photoOptions(): ExportOptions {
  return { ...exportOptions(), clean: true, foto: true, banners: true, width: 1600 }
}

function forPlanner(board: Board, { legPos }: ExportOptions): Board {
  const copy: Board = { ...deepClone(board), legPos, updated: Date.now() }
  delete copy.thumb
  delete copy.example
  return copy
}

function withoutExercise({ ex, exN, ...board }: Board): Board {
  return board
}
