import { contentOf, isMadeFrom } from '../../model/board.ts'
import { deepClone, makeId } from '../../model/records.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'

interface CopyOptions {
  /** A copy of a template is a template too. */
  conservarTpl?: boolean
  sinMiniatura?: boolean
  /** The copy belongs to the same exercise, or to `exNuevo`, as the same phase. */
  conservarEx?: boolean
  exNuevo?: string
  /** The copy's folder, or the root (null). Without this, the copy lies in the folder of its original. */
  folder?: string | null
}

/** A copy of a board, not stored yet. */
export function copyBoard(board: Board, options: CopyOptions = {}): Board {
  const now = Date.now()
  const copy: Board = { ...deepClone(board), id: makeId(), example: false, created: now, updated: now }
  delete copy.versions
  if (!options.conservarTpl) delete copy.tpl
  if (options.sinMiniatura) delete copy.thumb
  if (!options.conservarEx) {
    delete copy.ex
    delete copy.exN
  } else if (options.exNuevo) copy.ex = options.exNuevo
  if (options.folder !== undefined) copy.folder = options.folder
  return copy
}

/** Copies of boards; the phases of one exercise become a new exercise. */
export function copyExercises(boards: readonly Board[], options: CopyOptions = {}): Board[] {
  const exercises = new Map(boards.map(({ ex }) => [ex, makeId()]))
  return boards.map(board =>
    copyBoard(board, {
      conservarTpl: true,
      conservarEx: true,
      exNuevo: board.ex && exercises.get(board.ex),
      ...options,
    }),
  )
}

/** A copy to lie beside its original. */
export function duplicateOf(board: Board): Board {
  return { ...copyBoard(board, { conservarTpl: true }), title: `${board.title} (copia)` }
}

/** The library's record of a board, if another window has changed it since this board was read or saved. */
export async function savedSince(board: Board): Promise<Board | undefined> {
  const saved = await boardStore.find(board.id)
  if (!saved || isMadeFrom(board, saved)) return
  return contentOf(board) === contentOf(saved) ? undefined : saved
}
