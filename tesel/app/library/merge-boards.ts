import { haveSameContent, isMadeFrom } from '../../model/board.ts'
import { makeId } from '../../model/records.ts'
import type { Board } from '../../model/types.ts'
import { duplicateOf } from './copy-board.ts'

type Library = ReadonlyMap<string, Board>

/** A board whose name belongs to the other one of its id. */
export interface Aside {
  board: Board
  copy: Board
  /** The library had it, not the file. */
  isOwn: boolean
  /** The file's: the library's was made from it, or may have been. Perhaps nobody wants it any more. */
  isEarlier: boolean
}

/**
 * Boards that come from another device, or from an earlier day of this one. An equal id says that two boards began as
 * one, not that they are the same: only what was made from a board replaces it. Where both sides were drawn on, the later
 * one keeps the name, on every device, and the other lies beside it.
 */
export function mergeBoards(library: Library, boards: readonly Board[]): { merged: Board[]; aside: Aside[] } {
  const file: Library = new Map(boards.map(board => [board.id, board]))
  const merged: Board[] = []
  const aside: Aside[] = []
  for (const board of file.values()) {
    const own = library.get(board.id)
    const areApart = !!own?.ex && !!board.ex && own.ex !== board.ex
    if (!own) merged.push(board)
    else if (!areApart && (goesOnFrom(board, own) || haveSameContent(board, own)))
      merged.push(inPlaceOf(own, board))
    else {
      const isOutdated = !areApart && goesOnFrom(own, board)
      const isOwn = !isOutdated && lastDrawn(board, file) > lastDrawn(own, library)
      if (isOwn) merged.push(board)
      const [kept, other, side] = isOwn ? [board, own, library] : [own, board, file]
      if (other.example || library.has(stateId(other)) || file.has(stateId(other))) continue
      const isEarlier = !isOwn && (isOutdated || (!areApart && mayGoOnFrom(kept, other)))
      aside.push({ board: other, copy: copyBeside(kept, other, side), isOwn, isEarlier })
    }
  }
  return { merged, aside }
}

/** The id of a state that lies beside its board, the same on every device: it comes there once. */
export function stateId({ id, updated }: Pick<Board, 'id' | 'updated'>): string {
  return updated ? `${id}-${updated.toString(36)}`.slice(-80) : makeId()
}

/** Nothing of the earlier board is lost where the later one is. */
function goesOnFrom(later: Board, earlier: Board): boolean {
  return earlier.example || isMadeFrom(later, earlier)
}

/** Boards that were last saved by an earlier version don't know what they were made from. */
function mayGoOnFrom(later: Board, earlier: Board): boolean {
  const [firstKnown = later.updated] = later.prev ?? []
  return !earlier.prev && earlier.updated < firstKnown
}

/** The phases of an exercise stay together. */
function lastDrawn({ id, ex }: Board, side: Library): number {
  const phases = [...side.values()].filter(board => board.id === id || (ex && board.ex === ex))
  return Math.max(...phases.map(({ updated }) => updated))
}

/** It remains a phase of its exercise, unless the other one has its place there. */
function copyBeside(kept: Board, board: Board, side: Library): Board {
  const { ex, updated } = board
  const exNuevo = ex && ex === kept.ex ? stateId({ id: ex, updated: lastDrawn(board, side) }) : ex
  return { ...duplicateOf(board, { conservarEx: true, exNuevo }), id: stateId(board), updated }
}

/** Where the own board was filed, and its exercise, are not the other's to undo. */
function inPlaceOf(own: Board, board: Board): Board {
  const { ex, exN } = board.ex ? board : own
  return { ...board, folder: own.folder ?? board.folder, ex, exN }
}
