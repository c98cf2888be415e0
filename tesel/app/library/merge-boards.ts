import { isMadeFrom, versionsOf } from '../../model/board.ts'
import { makeId } from '../../model/records.ts'
import type { Board } from '../../model/types.ts'
import { groupByExercise } from './phases.ts'

/** It stays whole: the phases of one exercise, or a board on its own. */
interface Exercise {
  boards: readonly Board[]
  /** The version of each board. */
  own: readonly string[]
  /** These and all that they were made from. */
  all: ReadonlySet<string>
}

/** An exercise, and what was made from it on the other device. */
export interface Versions {
  old: Exercise
  last: Exercise
}

export interface Comparison {
  /** What only the file has. */
  brought: readonly Exercise[]
  /** The library's exercises of which the file has a later version. */
  oldHere: readonly Versions[]
  /** The file's exercises of which the library has one. */
  oldThere: readonly Versions[]
}

/** Compares a file with the library. An id or a name that two exercises have in common says nothing. */
export function compareBoards(library: readonly Board[], file: readonly Board[]): Comparison {
  const [here, there] = [exercisesOf(library), exercisesOf(file)]
  return {
    brought: there.filter(exercise => !here.some(own => isSame(own, exercise))),
    oldHere: oldOnes(here, there),
    oldThere: oldOnes(there, here),
  }
}

/**
 * What is to be added to the library, and removed from it, for it to have both versions of each exercise, or only the last.
 * Nothing that is added takes another board's id, name or exercise.
 */
export function mergeBoards(
  library: readonly Board[],
  file: readonly Board[],
  keepsBoth: boolean,
): { added: Board[]; removed: Board[] } {
  const { brought, oldHere, oldThere } = compareBoards(library, file)
  const unwanted = new Set(keepsBoth ? [] : [...oldHere, ...oldThere].map(({ old }) => old))
  const news = brought.filter(exercise => !unwanted.has(exercise)).map(({ boards }) => boards)
  const replaced = new Set([...unwanted].flatMap(({ boards }) => boards))
  const staying = library.filter(board => !replaced.has(board))

  const ids = new Set(staying.map(({ id }) => id))
  const titles = new Set(staying.map(({ title }) => title))
  const allTitles = new Set([...staying, ...news.flat()].map(({ title }) => title))
  const added = news.flatMap(boards => {
    const ex = makeId()
    const place = library.find(old => replaced.has(old) && boards.some(board => isMadeFrom(board, old)))
    const rename = place
      ? (title: string) => (plainTitle(title) === plainTitle(place.title) ? place.title : title)
      : boards.some(({ title }) => titles.has(title))
        ? copyNamer(boards, allTitles)
        : (title: string) => title
    return boards.map(board => {
      const id = ids.has(board.id) ? makeId() : board.id
      const title = rename(board.title)
      ids.add(id)
      allTitles.add(title)
      // Where it was filed here is not the other device's to undo.
      const { folder } = place ?? board
      return { ...board, id, title, folder, versions: versionsOf(board), ...(board.ex && { ex }) }
    })
  })
  return { added, removed: library.filter(board => replaced.has(board) && !ids.has(board.id)) }
}

function exercisesOf(boards: readonly Board[]): Exercise[] {
  const exercises = groupByExercise(boards, ({ id, ex }) => ex ?? id)
  return [...exercises.values()].map(boards => ({
    boards,
    own: boards.map(board => versionsOf(board).at(-1)!),
    all: new Set(boards.flatMap(versionsOf)),
  }))
}

/** Those with a later version on the other side. Whoever has both already wants both. */
function oldOnes(exercises: readonly Exercise[], others: readonly Exercise[]): Versions[] {
  return exercises.flatMap(old => {
    const later = others.filter(other => isMadeOf(other, old))
    const isWanted =
      later.some(other => isSame(other, old)) ||
      exercises.some(other => other !== old && isMadeOf(other, old))
    return later[0] && !isWanted ? { old, last: later[0] } : []
  })
}

/** Whether an exercise has all boards of another one, as they are or drawn on. */
function isMadeOf({ all }: Exercise, { own }: Exercise): boolean {
  return own.every(version => all.has(version))
}

function isSame(one: Exercise, other: Exercise): boolean {
  return isMadeOf(one, other) && isMadeOf(other, one)
}

/** "Salidas (copia)", or with the first number that leaves every title free. */
function copyNamer(boards: readonly Board[], taken: ReadonlySet<string>): (title: string) => string {
  for (let n = 1; ; n++) {
    const rename = (title: string) => `${plainTitle(title)} (copia${n > 1 ? ` ${n}` : ''})`
    if (!boards.some(({ title }) => taken.has(rename(title)))) return rename
  }
}

export function plainTitle(title: string): string {
  return title.replace(/ \(copia( \d+)?\)$/, '')
}
