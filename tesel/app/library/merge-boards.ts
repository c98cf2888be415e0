import { versionsOf } from '../../model/board.ts'
import { makeId } from '../../model/records.ts'
import type { Board } from '../../model/types.ts'
import { groupByExercise } from './phases.ts'
import { isExampleId } from './samples.ts'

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
  const versions = file.map(board => versionsOf(board).at(-1)!)
  const [here, there] = [exercisesOf(library, versions), exercisesOf(file)]
  const hasLater = ({ old }: Versions) => here.some(other => other !== old && isMadeOf(other, old))
  return {
    brought: there.filter(exercise => !here.some(own => isSame(own, exercise))),
    // Whoever has both already wants both.
    oldHere: oldOnes(here, there).filter(versions => !hasLater(versions)),
    oldThere: oldOnes(there, here),
  }
}

/**
 * What is to be written to the library, and removed from it, for it to have both versions of each exercise, or only the last.
 * That has the place and the name on every device, and an earlier one lies beside it. Nothing else takes another board's id,
 * name or exercise.
 */
export function mergeBoards(
  library: readonly Board[],
  file: readonly Board[],
  keepsBoth: boolean,
): { changed: Board[]; removed: Board[] } {
  const { brought, oldHere, oldThere } = compareBoards(library, file)
  const old = new Set([...oldHere, ...oldThere].map(({ old }) => old))
  const replaced = new Set(oldHere.flatMap(({ old }) => old.boards))
  const staying = library.filter(board => !replaced.has(board))
  const coming = [...brought.filter(exercise => !old.has(exercise)), ...(keepsBoth ? old : [])]

  const places = new Map(oldHere.map(({ old, last }) => [last, old.boards[0]!]))
  const ids = new Set(staying.map(({ id }) => id))
  const titles = new Set(staying.map(({ title }) => title))
  // Two exercises of one name may come from the file as they are, but no copy gets a name that is there.
  const taken = new Set([...staying, ...coming.flatMap(({ boards }) => boards)].map(({ title }) => title))
  const added = coming.flatMap(exercise => {
    const { boards } = exercise
    const place = places.get(exercise)
    const isNamesake = old.has(exercise) || boards.some(({ title }) => titles.has(title))
    const named = place ? inPlaceOf(place, boards) : isNamesake ? namedAsCopies(boards, taken) : boards
    for (const { title } of named) taken.add(title)
    return withFreeIds(named, ids)
  })
  return {
    changed: [...added, ...newlyFiled(staying, file)],
    removed: library.filter(board => replaced.has(board) && !ids.has(board.id)),
  }
}

/** What it was called here, and where it was filed, is not the other device's to undo; a new name is. */
function inPlaceOf(place: Board, boards: readonly Board[]): Board[] {
  return boards.map(board => ({
    ...board,
    title: plainTitle(board.title) === plainTitle(place.title) ? place.title : board.title,
    folder: place.folder ?? board.folder,
  }))
}

/** "Salidas (copia)", or with the first number that leaves every title free. */
function namedAsCopies(boards: readonly Board[], taken: ReadonlySet<string>): Board[] {
  for (let n = 1; ; n++) {
    const ending = n > 1 ? `(copia ${n})` : '(copia)'
    const copies = boards.map(board => ({ ...board, title: `${plainTitle(board.title)} ${ending}` }))
    if (!copies.some(({ title }) => taken.has(title))) return copies
  }
}

export function plainTitle(title: string): string {
  return title.replace(/ \(copia( \d+)?\)$/, '')
}

/** The phases of one exercise, as an exercise of their own; their ids are `taken` from then on. */
function withFreeIds(boards: readonly Board[], taken: Set<string>): Board[] {
  const ex = makeId()
  return boards.map(board => {
    const id = taken.has(board.id) ? makeId() : board.id
    taken.add(id)
    return { ...board, id, versions: versionsOf(board), ...(board.ex && { ex }) }
  })
}

/** The boards that lie in no folder here, but in one in the file. */
function newlyFiled(library: readonly Board[], file: readonly Board[]): Board[] {
  const folders = new Map(file.map(({ id, folder }) => [id, folder]))
  return library.flatMap(board => {
    const folder = folders.get(board.id)
    return folder && !board.folder ? { ...board, folder } : []
  })
}

function exercisesOf(boards: readonly Board[], versions: readonly string[] = []): Exercise[] {
  const exercises = groupByExercise(boards, ({ id, ex }) => ex ?? id)
  return [...exercises.values()].map(boards => ({
    boards,
    own: boards.map(board => versionsOf(board).at(-1)!),
    all: new Set(boards.flatMap(board => [...versionsOf(board), ...earlierThan(board, versions)])),
  }))
}

/**
 * Earlier apps noted no versions: what a file has from before the first one that is known counts as what the board was made
 * from. Never the other way round, since that would take away what lies here. And the examples began on every device.
 */
function earlierThan(board: Board, versions: readonly string[]): string[] {
  const [id, since] = versionsOf(board)[0]!.split('.') as [string, string]
  const isEarlier = (version: string) =>
    version.startsWith(`${id}.`) && Number(version.slice(id.length + 1)) < Number(since)
  return isExampleId(id) ? [] : versions.filter(isEarlier)
}

/** Those with a later version on the other side, which hasn't them. */
function oldOnes(exercises: readonly Exercise[], others: readonly Exercise[]): Versions[] {
  return exercises.flatMap(old => {
    const later = others.filter(other => isMadeOf(other, old))
    return later[0] && !later.some(other => isSame(other, old)) ? { old, last: later[0] } : []
  })
}

/** Whether an exercise has all boards of another one, as they are or drawn on. */
function isMadeOf({ all }: Exercise, { own }: Exercise): boolean {
  return own.every(version => all.has(version))
}

function isSame(one: Exercise, other: Exercise): boolean {
  return isMadeOf(one, other) && isMadeOf(other, one)
}
