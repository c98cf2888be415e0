import { haveSameContent, isMadeFrom } from '../../model/board.ts'
import type { Board } from '../../model/types.ts'
import { copyBoard } from './copy-board.ts'

/**
 * Boards that come from another device, or from an earlier day of this one. An equal id says that two boards began as
 * one, not that they are the same: the one that was drawn last has the place, on every device, and the other lies
 * beside it, unless the last was made from it.
 */
export function mergeBoards(library: ReadonlyMap<string, Board>, file: readonly Board[]) {
  /** New here, or changed. */
  const merged = new Map<string, Board>()
  /** Those of them that had to make room for another one. */
  const beside: Board[] = []
  /** What was only drawn on here since: wanted by those who go back to an old backup. */
  const outdated: Board[] = []

  const place = (board: Board): boolean => {
    const own = merged.get(board.id) ?? library.get(board.id)
    if (!own) {
      merged.set(board.id, board)
      return true
    }
    const isSame = board.example || haveSameContent(own, board)
    const isLast = !isSame && (own.example || own.updated < board.updated)
    const [last, other] = isLast ? [board, own] : [own, board]
    // Where it was filed, and its exercise, are not the other's to undo.
    const { ex, exN } = own.ex ? own : board
    if (isLast || ex !== own.ex)
      merged.set(board.id, { ...last, folder: own.folder ?? board.folder, ex, exN })
    if (isSame || own.example) return false

    const copy = copyBeside(last, other)
    if (!goesOnFrom(last, other)) {
      if (place(copy)) beside.push(copy)
    } else if (!isLast && !library.has(copy.id)) outdated.push(copy)
    return false
  }
  for (const board of file) place(board)
  return { merged: [...merged.values()], beside, outdated }
}

/** Who uses a board again for another drill leaves little of the old one, which others may still want. */
function goesOnFrom(board: Board, earlier: Board): boolean {
  const parts = new Set(partsOf(board))
  const were = partsOf(earlier)
  return isMadeFrom(board, earlier) && were.filter(id => parts.has(id)).length >= were.length / 2
}

function partsOf({ items, sk }: Board): string[] {
  return [...items, ...(sk?.s ?? [])].map(({ id }) => id)
}

/** The same on every device, so that it comes there once. */
function copyBeside({ title }: Board, other: Board): Board {
  const { id, ex, updated } = other
  const copy = copyBoard(other, { conservarTpl: true, conservarEx: true, exNuevo: ex && `${ex}-copia` })
  if (copy.title === title) copy.title = `${title.replace(/( \(copia\))+$/, '')} (copia)`
  return { ...copy, id: `${id}-${updated.toString(36)}`.slice(-80), updated }
}
