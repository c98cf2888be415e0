import { haveSameContent, isMadeFrom } from '../../model/board.ts'
import type { Board } from '../../model/types.ts'
import { groupByExercise } from './phases.ts'

type Exercise = readonly Board[]

/** An exercise, the library's own or the file's, that left its place to one made from it, drawn at `since`. */
export interface Earlier {
  /** As it was called in the library, if it is from there. */
  title: string
  newTitle: string
  isOwn: boolean
  since: number
}

/**
 * Adds the exercises of another device, or of an earlier day. An exercise stays whole, and that two began as one doesn't
 * make them the same: the one that was drawn last has the place, on every device, and the other lies beside it; but one
 * that the last was made from only if the coach `keeps` it.
 */
export function mergeBoards(
  library: ReadonlyMap<string, Board>,
  file: readonly Board[],
  keeps: (earlier: Earlier) => boolean = () => false,
) {
  const incoming = new Map(file.map(board => [board.id, board]))
  // A board that was alone on one device may have become part of an exercise on the other.
  const keyOf = ({ id, ex }: Board) => library.get(id)?.ex ?? ex ?? incoming.get(id)?.ex ?? id
  const here = groupByExercise(library.values(), keyOf)
  /** The library's exercises, wherever they lie by now, and how they were. */
  const own = new Map([...here.values()].map(exercise => [exercise, exercise]))
  const earlier: Earlier[] = []
  /** What has made room for another one. */
  const beside: Board[] = []

  const place = (exercise: Exercise): void => {
    const key = keyOf(exercise[0]!)
    const there = here.get(key)
    if (!there) return void here.set(key, exercise)
    const isLast = lastDrawn(exercise) > lastDrawn(there)
    const [last, other] = isLast ? [exercise, there] : [there, exercise]
    // Where it was filed is not the other's to undo.
    const filed = last.map(board => ({ ...board, folder: there[0]!.folder ?? board.folder }))
    if (isLast) here.set(key, filed)

    const lost = other.filter(board => !board.example && !last.some(next => isSame(next, board)))
    if (!lost[0]) return
    const titles = new Set([...here.values()].flat().map(({ title }) => title))
    const copy = copyBeside(other, titles)
    const original = own.get(other)
    if (original) own.set(copy, original)
    const [{ id }] = lost
    const old = {
      title: (original ?? other)[other.indexOf(lost[0])]!.title,
      newTitle: (last.find(board => board.id === id) ?? last[0]!).title,
      isOwn: !!original,
      since: Math.max(...last.map(({ updated }) => updated)),
    }
    const isMade = lost.every(board => last.some(next => next.id === board.id && isMadeFrom(next, board)))
    if (!isMade || keeps(old)) {
      place(copy)
      beside.push(...copy)
    } else if (original || !library.has(copy[0]!.id)) earlier.push(old)
  }
  for (const exercise of groupByExercise(file, keyOf).values()) place(exercise)

  const boards = new Map([...here.values()].flat().map(board => [board.id, board]))
  return {
    changed: [...boards.values()].filter(board => library.get(board.id) !== board),
    /** They lie beside now, under another id. */
    moved: [...library.values()].filter(({ id }) => !boards.has(id)),
    earlier,
    beside: beside.filter(({ id }) => !library.has(id)),
  }
}

function isSame(one: Board, other: Board): boolean {
  return one.id === other.id && (one.updated === other.updated || haveSameContent(one, other))
}

/** When its boards were drawn, the last one first; to be compared. */
function lastDrawn(exercise: Exercise): string {
  const times = exercise.map(({ example, updated }) => (example ? 0 : updated))
  return String(times.sort().reverse())
}

/** The same on every device, whatever it is called there, so that it comes there once. */
function copyBeside(exercise: Exercise, titles: ReadonlySet<string>): Exercise {
  const version = exercise.reduce((sum, { updated }) => sum + updated, 0).toString(36)
  const rename = (id: string) => `${id}-${version}`.slice(-80)
  return exercise.map(board => {
    const copy = { ...board, id: rename(board.id), example: false }
    if (copy.ex) copy.ex = rename(copy.ex)
    const name = copy.title.replace(/ \(copia( \d+)?\)$/, '')
    for (let n = 1; titles.has(copy.title); n++) copy.title = `${name} (copia${n > 1 ? ` ${n}` : ''})`
    return copy
  })
}
