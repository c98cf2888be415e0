import { isMadeFrom, versionsOf } from '../../model/board.ts'
import { makeId } from '../../model/records.ts'
import type { Board } from '../../model/types.ts'
import { groupByExercise } from './phases.ts'

/** It stays whole: the phases of one exercise, or a board on its own. */
interface Exercise {
  boards: readonly Board[]
  /** The version of each board, to tell one state of the exercise from another. */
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
  const brought = without(there, here)
  return {
    brought,
    oldHere: oldOnes(without(here, there), here, there),
    oldThere: oldOnes(brought, there, here),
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
  const added = keepsBoth
    ? brought
    : brought.filter(exercise => !oldThere.some(({ old }) => old === exercise))
  const replaced = keepsBoth ? [] : oldHere.flatMap(({ old }) => old.boards)
  const staying = library.filter(board => !replaced.includes(board))
  const ids = new Set(staying.map(({ id }) => id))
  const nameBeside = namer(
    staying,
    added.flatMap(({ boards }) => boards),
  )

  const placed = added.flatMap(({ boards }) => {
    const ex = makeId()
    const before = boards.map(board => replaced.find(old => isMadeFrom(board, old)))
    const place = before.find(Boolean)
    const nameOf = place ? (title: string) => nameInPlace(title, place.title) : nameBeside(boards)
    return boards.map((board, i) => {
      const id = [before[i]?.id, board.id].find(id => id && !ids.has(id)) ?? makeId()
      ids.add(id)
      const { folder } = place ?? board
      const versions = versionsOf(board)
      return { ...board, id, title: nameOf(board.title), folder, versions, ...(board.ex && { ex }) }
    })
  })
  return { added: placed, removed: replaced.filter(({ id }) => !ids.has(id)) }
}

function exercisesOf(boards: readonly Board[]): Exercise[] {
  const exercises = groupByExercise(boards, ({ id, ex }) => ex ?? id)
  return [...exercises.values()].map(boards => ({
    boards,
    own: boards.map(board => versionsOf(board).at(-1)!).sort(),
    all: new Set(boards.flatMap(versionsOf)),
  }))
}

function without(exercises: readonly Exercise[], others: readonly Exercise[]): Exercise[] {
  const known = new Set(others.map(({ own }) => String(own)))
  return exercises.filter(({ own }) => !known.has(String(own)))
}

/** Those with a later version on the other side only: whoever has both already wants both. */
function oldOnes(
  exercises: readonly Exercise[],
  beside: readonly Exercise[],
  opposite: readonly Exercise[],
): Versions[] {
  return exercises.flatMap(old => {
    const last = opposite.find(other => isLater(other, old))
    return last && !beside.some(other => isLater(other, old)) ? { old, last } : []
  })
}

/** Whether an exercise was made from all boards of another one. */
function isLater({ own, all }: Exercise, old: Exercise): boolean {
  return old.own.every(version => all.has(version)) && String(own) !== String(old.own)
}

type Rename = (title: string) => string

/** Finds new names for an exercise that is added, where a board of the library has one of its own. */
function namer(library: readonly Board[], added: readonly Board[]): (exercise: readonly Board[]) => Rename {
  const taken = new Set(library.map(({ title }) => title))
  const known = new Set([...library, ...added].map(({ title }) => title))
  return exercise => {
    const titles = exercise.map(({ title }) => title)
    if (!titles.some(title => taken.has(title))) return title => title
    let n = 1
    const rename: Rename = title => `${plainTitle(title)} (copia${n > 1 ? ` ${n}` : ''})`
    while (titles.some(title => known.has(rename(title)))) n++
    for (const title of titles) known.add(rename(title))
    return rename
  }
}

/** A later version is called as its coach has called it; which copy it is depends on the library. */
function nameInPlace(title: string, before: string): string {
  return plainTitle(title) === plainTitle(before) ? before : title
}

export function plainTitle(title: string): string {
  return title.replace(/ \(copia( \d+)?\)$/, '')
}
