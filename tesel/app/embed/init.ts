import { openBoard } from '../../editor/commands/open-board.ts'
import { newBoard } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import { normalizeImportedBoard } from '../library/import-board.ts'
import { cutText, prefDefaults, validatePrefs, validIdentity } from '../valid-profile.ts'
import { embeddedExercise, loadEmbeddedPhases } from './exercise.ts'

/** The planner's first message. Its fields are unchecked, and any may be missing. */
export type PlannerInit = Partial<
  Record<'profile' | 'prefs' | 'board' | 'title' | 'fases' | 'cur' | 'fotos' | 'max' | 'unsaved', unknown>
>

/** Takes up the coach's data and the exercise's boards, in place of whatever was open. */
export function applyPlannerInit(message: PlannerInit): void {
  const { prefs, profile } = message
  Object.assign(session.profile, prefDefaults, validatePrefs(prefs), validIdentity(profile))

  const title = cutText(message.title, 80)
  const { fases, fotos, cur, max } = message
  if (loadEmbeddedPhases(fases, numberOr(cur, 0), fotos, title, numberOr(max, 4))) return
  embeddedExercise.on = false
  const board = normalizeImportedBoard(message.board)
  openBoard(board ?? newBoard(title))
  if (title) boardContext.board!.title = title
  renderBoard()
}

function numberOr(value: unknown, fallback: number): number {
  return Number.isFinite(value) ? (value as number) : fallback
}
