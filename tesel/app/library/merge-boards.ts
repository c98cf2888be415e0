import { haveSameContent, isMadeFrom } from '../../model/board.ts'
import { makeId } from '../../model/records.ts'
import type { Board } from '../../model/types.ts'
import { duplicateOf, newExercises } from './copy-board.ts'

/**
 * Boards that come from another device, or from an earlier day of this one. An equal id says that two boards began as
 * one, not that they are the same: only what was made from a board takes its place.
 */

type Library = ReadonlyMap<string, Board>

/** Whether the library has gone on from this state of a board, which nobody may want any more. */
export function isOutdated(board: Board, library: Library): boolean {
  const own = library.get(board.id)
  return !!own && isMadeFrom(own, board) && !isLater(board, own) && !library.has(stateId(board))
}

/** What the library has to store to hold these boards too. Where both sides were drawn on, its own becomes a copy. */
export function mergeBoards(library: Library, boards: readonly Board[]): Board[] {
  const merged = new Map(library)
  const newExercise = newExercises()
  const putAside = (board: Board, other: Board) => {
    const id = stateId(board)
    // In another exercise than the board that takes its place, it remains a phase there.
    const exNuevo = board.ex === other.ex ? newExercise(board.ex) : undefined
    if (!merged.has(id)) merged.set(id, { ...duplicateOf(board, { conservarEx: true, exNuevo }), id })
  }

  for (const board of boards) {
    const own = merged.get(board.id)
    if (!own) merged.set(board.id, board)
    else if (isLater(board, own)) merged.set(board.id, inPlaceOf(own, board))
    else if (isMadeFrom(own, board)) putAside(board, own)
    else if (!board.example && !merged.has(stateId(board))) {
      putAside(own, board)
      merged.set(board.id, board)
    }
  }
  return [...merged.values()].filter(board => library.get(board.id) !== board)
}

/** The id of a state that lies beside its board, the same on every device: it comes there once. */
export function stateId({ id, updated }: Board): string {
  return updated ? `${id}-${updated.toString(36)}`.slice(-80) : makeId()
}

/** Nothing of the own board is lost with it: the other is the same, or was made from it. */
function isLater(board: Board, own: Board): boolean {
  if (own.ex && board.ex && own.ex !== board.ex) return false
  return own.example || isMadeFrom(board, own) || haveSameContent(board, own)
}

/** Where the own board was filed, and its exercise, are not the other's to undo. */
function inPlaceOf(own: Board, board: Board): Board {
  const { ex, exN } = board.ex ? board : own
  return { ...board, folder: own.folder ?? board.folder, ex, exN }
}
