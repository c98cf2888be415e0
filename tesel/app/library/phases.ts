import { boardContext } from '../../model/context.ts'
import { makeId } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { copyBoard } from './copy-board.ts'
import { storeBoards } from './store-boards.ts'

/**
 * Several boards can be the phases of one exercise: they share `ex`, and `exN` puts them in order. The first phase shows how
 * everything stands at the beginning.
 */

type PhasesByExercise = ReadonlyMap<string, readonly Board[]>

/** The phase that the arrows of a library card last showed, by exercise. */
export const lastPhaseByExercise = new Map<string, string>()

/** The phases of every exercise in the library, to be looked up once where many boards are shown. */
export function phasesByExercise(): PhasesByExercise {
  return groupByExercise(session.saved.values())
}

/** The phases of a board's exercise, itself included; none for a board on its own. */
export function boardPhases({ ex }: Board, exercises?: PhasesByExercise): readonly Board[] {
  return (ex && (exercises ?? phasesByExercise()).get(ex)) || []
}

export function phaseLabel(index: number): string {
  return index ? `Fase ${index}` : 'Disposición inicial'
}

/** The badge that tells which phase of its exercise a board is; empty if there are no other phases. */
export function phaseBadge(board: Board, phases = boardPhases(board)): string {
  if (phases.length < 2) return ''
  const index = indexOf(board, phases)
  return index ? `Fase ${index}/${phases.length - 1}` : 'Inicio'
}

export function adjacentPhase(board: Board, step: -1 | 1, phases = boardPhases(board)): Board | null {
  const index = indexOf(board, phases)
  return (index >= 0 && phases[index + step]) || null
}

/**
 * Leaves only one phase of each exercise in the list, where the first of them stood: the one that its card last showed, else
 * the open one, else the one with the lowest number.
 */
export function exerciseCards(boards: readonly Board[], openId?: string): Board[] {
  const exercises = groupByExercise(boards)
  const cards = boards.map(board => {
    const phases = !board.tpl && exercises.get(board.ex ?? '')
    if (!phases) return board
    const wanted = lastPhaseByExercise.get(board.ex!) ?? openId
    return phases.find(({ id }) => id === wanted) ?? phases[0]!
  })
  return [...new Set(cards)]
}

/** Stores a copy of a board as the last phase of its exercise. A single board becomes the first phase of a new one. */
export async function addPhase(board: Board): Promise<Board | null> {
  const isFirst = !board.ex
  if (isFirst) {
    const exercise = { ex: makeId(), exN: 1 }
    Object.assign(board, exercise)
    // The open board is a separate copy: without this, its next save would take the board out of the exercise again.
    if (boardContext.board?.id === board.id) Object.assign(boardContext.board, exercise)
  }
  const last = Math.max(...boardPhases(board).map(phaseNumber))
  const phase = { ...copyBoard(board, { conservarEx: true }), exN: last + 1 }
  return (await storeBoards(isFirst ? [board, phase] : [phase])) ? phase : null
}

/** The phases of each exercise, in order. Templates and boards without an exercise are left out. */
function groupByExercise(boards: Iterable<Board>): Map<string, readonly Board[]> {
  const exercises = new Map<string, Board[]>()
  for (const board of boards) {
    const { ex, tpl } = board
    if (!ex || tpl) continue
    const phases = exercises.get(ex)
    if (phases) phases.push(board)
    else exercises.set(ex, [board])
  }
  for (const phases of exercises.values()) phases.sort(byPhase)
  return exercises
}

/** The phases as the stage shows them: with the open board, even if the library no longer has it. */
export function openPhases(open: Board): readonly Board[] {
  const phases = boardPhases(open)
  return indexOf(open, phases) < 0 ? [...phases, open].sort(byPhase) : phases
}

function phaseNumber({ exN = 0 }: Board): number {
  return exN
}

function byPhase(a: Board, b: Board): number {
  return phaseNumber(a) - phaseNumber(b) || (a.created || 0) - (b.created || 0)
}

function indexOf({ id }: Board, phases: readonly Board[]): number {
  return phases.findIndex(phase => phase.id === id)
}
