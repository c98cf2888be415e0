import { movementWords } from './action-words.ts'
import type { Scene } from './actions.ts'
import type { Board, Line, Point } from './boards.ts'
import { isSamePlace, nearest, samePlaceDistance } from './geometry.ts'
import { type BoardPerson, type PeopleIndex, positionsOn } from './people.ts'

/** What the second board of an exercise is: a continuation of the first, or a variant of it. */
export type BoardRelation = 'c' | 'v'

export function boardTwoRelation(first: Scene, second: Scene, index: PeopleIndex): BoardRelation {
  const continues =
    numbersGoOn(first.board.lines, second.board.lines) ||
    index.personas.some(person => startsWhereLeft(person, first.board, second.board)) ||
    ballGoesOn(first, second)
  return continues ? 'c' : 'v'
}

/** Where a board may leave a person: at their last position, or at the end of one of their movements. */
export function endSpots(person: BoardPerson, board: Board): Point[] {
  const positions = positionsOn(person, board)
  const ways = board.lines.filter(({ kind, a1, from }) => {
    const startsThere =
      positions.some(({ id }) => id === a1?.id) || nearest(positions, from, samePlaceDistance)
    return movementWords.has(kind) && startsThere
  })
  return [...positions.slice(-1), ...ways.map(({ to }) => to)]
}

function numbersGoOn(first: readonly Line[], second: readonly Line[]): boolean {
  const numbersOf = (lines: readonly Line[]) => lines.flatMap(line => line.n ?? [])
  const before = numbersOf(first)
  const after = numbersOf(second)
  return before.length > 0 && after.length > 0 && Math.min(...after) > Math.max(...before)
}

function startsWhereLeft(person: BoardPerson, first: Board, second: Board): boolean {
  const [before] = positionsOn(person, first)
  const [after] = positionsOn(person, second)
  if (!before || !after || isSamePlace(before, after)) return false
  return nearest(endSpots(person, first), after, samePlaceDistance) !== undefined
}

/** Whether the person who ends the first board with the ball plays the first ball on the second, but not on the first. */
function ballGoesOn(first: Scene, second: Scene): boolean {
  const [before, after] = [first, second].map(({ actions }) => actions.filter(({ tipo }) => tipo === 'balon'))
  const last = before!.at(-1)
  const holder = last?.vuelta ? last.subject : last?.object
  return holder !== undefined && after![0]?.subject === holder && before![0]?.subject !== holder
}
