import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { normalizeLegendPosition } from '../../model/legend.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'
import { embeddedExercise, embeddedPhaseBoards } from '../embed/exercise.ts'

/**
 * How pictures are painted: as the coach's settings say. Inside the planner, an exercise can have choices of its
 * own, which are stored in its boards.
 */

export type ExportChoices = Required<
  Pick<ExportOptions, 'bg' | 'header' | 'legend' | 'legPos' | 'measures' | 'hidden' | 'zoom'>
>

export function exportOptions(): ExportChoices {
  const options = { ...profileOptions(), ...exportOverrides() }
  return { ...options, legPos: normalizeLegendPosition(options.legPos) }
}

/** What the coach's settings say, without an exercise's own choices. */
export function profileOptions(): ExportChoices {
  const { profile } = session
  return {
    bg: profile.exportBg,
    header: profile.exportHeader === true,
    legend: profile.exportLegend !== false,
    legPos: profile.exportLegPos,
    measures: profile.exportMeasures !== false,
    hidden: profile.exportHidden === true,
    zoom: profile.exportZoom === true,
  }
}

export function hasExportOverrides(): boolean {
  return Object.keys(exportOverrides()).length > 0
}

/** Keeps choices for this exercise, in each of its boards. */
export function setExportOverrides(choices: Partial<ExportChoices>): void {
  const expo = { ...exportOverrides(), ...choices }
  applyToExerciseBoards(board => {
    board.expo = { ...expo }
  })
}

export function clearExportOverrides(): void {
  applyToExerciseBoards(board => delete board.expo)
}

/** Changes the open board and, if it belongs to the planner's exercise, the exercise's other boards. */
function applyToExerciseBoards(change: (board: Board) => unknown): void {
  for (const board of exerciseBoards()) change(board)
  markDirty()
  renderBoard()
}

const FIELDS: Readonly<Record<keyof ExportChoices, 'string' | 'boolean'>> = {
  bg: 'string',
  header: 'boolean',
  legend: 'boolean',
  legPos: 'string',
  measures: 'boolean',
  hidden: 'boolean',
  zoom: 'boolean',
}

/** The exercise's own choices. Its boards come from outside: whatever isn't a choice of the right type is left out. */
function exportOverrides(): Partial<ExportChoices> {
  const merged: Partial<ExportOptions> = Object.assign({}, ...exerciseBoards().map(({ expo }) => expo))
  const sound = Object.entries(merged).filter(
    ([key, value]) => Object.hasOwn(FIELDS, key) && typeof value === FIELDS[key as keyof ExportChoices],
  )
  return Object.fromEntries(sound)
}

/** The exercise's boards and the open one, which comes last so that its choices win. */
function exerciseBoards(): Board[] {
  return [...(embeddedExercise.on ? embeddedPhaseBoards() : []), boardContext.board!]
}
