import { createStore } from 'zustand/vanilla'
import { taskQueue } from '../../core/base/pace.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { sessionStore, setPlaceChangeHook } from '../../core/sessions/session-store.ts'
import { reconcileTeamPlacements } from '../../library/filing/placements.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import {
  type CalendarUndoStep,
  canApply,
  copiesOnDays,
  type OpenCalendarStep,
  openCalendarStep,
  restoreCopies,
  restoreOriginals,
  restoreTeams,
  type Side,
  trashUnplaced,
  writePlaces,
} from './steps.ts'

/** What can be undone and redone on the calendar. It is kept when the calendar is left, until a profile is entered. */

const calendarUndoLimit = 50

type Stack = 'undoSteps' | 'redoSteps'

/** Oldest first. */
export const calendarHistory = createStore<Record<Stack, readonly CalendarUndoStep[]>>(() => ({
  undoSteps: [],
  redoSteps: [],
}))

/** Operations, undo and redo run one after the other: undo waits for the last operation, and takes back that one. */
const inTurn = taskQueue()

let openStep: OpenCalendarStep | undefined
/** Rises whenever a profile is entered or left: an undo that began before must not touch the steps of the next one. */
let generation = 0

setPlaceChangeHook(id => openStep?.keepPlace(id))

// Entering a profile clears the history, even if the same profile was open before: in between, the store has no tree.
sessionStore.subscribe((state, before) => {
  if (state.tree === before.tree) return
  generation++
  openStep = undefined
  calendarHistory.setState({ undoSteps: [], redoSteps: [] })
})

/** Runs an operation on placements as one step. If it fails, what it has changed until then is recorded, too. */
export function recordCalendarStep<T>(label: string, operation: () => Promise<T>): Promise<T> {
  return inTurn(async () => {
    openStep = openCalendarStep()
    try {
      return await operation()
    } finally {
      closeStep(label)
    }
  })
}

/**
 * The same for an edit of a team. The edit shows at once, so other steps don't wait until the server has answered. `first`
 * changes placements in the same step.
 */
export async function recordTeamStep(
  label: string,
  edit: () => Promise<string>,
  first?: () => Promise<void>,
): Promise<string> {
  let step: CalendarUndoStep | undefined
  const { answer } = await inTurn(async () => {
    openStep = openCalendarStep()
    try {
      if (first) await first()
      openStep?.keepTeams()
      // The promise is wrapped, so that `inTurn` doesn't wait for it.
      return { answer: edit() }
    } finally {
      step = closeStep(label)
    }
  })
  const failure = await answer
  if (failure && step) forgetTeamChanges(step)
  return failure
}

function closeStep(label: string): CalendarUndoStep | undefined {
  const step = openStep?.close(label)
  openStep = undefined
  if (step)
    calendarHistory.setState(({ undoSteps }) => ({
      undoSteps: [...undoSteps, step].slice(-calendarUndoLimit),
      redoSteps: [],
    }))
  return step
}

function forgetTeamChanges(failed: CalendarUndoStep): void {
  const rest = failed.pl.length ? [{ ...failed, tm: [] }] : []
  calendarHistory.setState(({ undoSteps }) => ({
    undoSteps: undoSteps.flatMap(step => (step === failed ? rest : step)),
  }))
}

interface Direction {
  readonly from: Stack
  readonly to: Stack
  /** The side of a step ('b' before, 'a' after) that must match the present, and the one that is written. */
  readonly stands: Side
  readonly writes: Side
  readonly done: string
  readonly refused: string
  readonly failed: string
}

const UNDO: Direction = {
  from: 'undoSteps',
  to: 'redoSteps',
  stands: 'a',
  writes: 'b',
  done: 'Deshecho: ',
  refused: 'Ese cambio ya no se puede deshacer: se ha modificado en otro sitio.',
  failed: 'No se pudo deshacer. Inténtalo otra vez.',
}

const REDO: Direction = {
  from: 'redoSteps',
  to: 'undoSteps',
  stands: 'b',
  writes: 'a',
  done: 'Rehecho: ',
  refused: 'Ese cambio ya no se puede rehacer: se ha modificado en otro sitio.',
  failed: 'No se pudo rehacer. Inténtalo otra vez.',
}

/** Undoes the last `count` steps, as far as it can. Returns the message to show, or an empty text. */
export function undoCalendarSteps(store: CloudStore, tree: string, count = 1): Promise<string> {
  return travel(store, tree, UNDO, count)
}

export function redoCalendarStep(store: CloudStore, tree: string): Promise<string> {
  return travel(store, tree, REDO, 1)
}

export function isDoneMessage(answer: string): boolean {
  return [UNDO, REDO].some(({ done }) => answer.startsWith(done))
}

function travel(store: CloudStore, tree: string, direction: Direction, count: number): Promise<string> {
  const { from, to } = direction
  const began = generation
  return inTurn(async () => {
    let answer = ''
    for (let done = 0; done < count && generation === began; done++) {
      const step = calendarHistory.getState()[from].at(-1)
      if (!step) break
      const isPossible = canApply(step, direction.stands, direction.writes)
      const isApplied = isPossible && (await applyCalendarStep(store, tree, step, direction.writes))
      if (generation !== began) return ''
      if (isPossible && !isApplied) return direction.failed
      // A step that is no longer possible is dropped: the next undo or redo goes on with the step beyond it.
      calendarHistory.setState(stacks => ({
        [from]: stacks[from].filter(other => other !== step),
        [to]: isApplied ? [...stacks[to], step] : stacks[to],
      }))
      if (!isApplied) return direction.refused
      answer = direction.done + step.label
    }
    return answer
  })
}

async function applyCalendarStep(store: CloudStore, tree: string, step: CalendarUndoStep, side: Side) {
  try {
    if (side === 'a') await restoreCopies(store, tree, step)
    const copies = copiesOnDays(step)
    await writePlaces(store, tree, step, side)
    // `restoreTeams` saves the teams that are shown: they must still be this tree's.
    sessionStore.assertWritable(tree)
    if (await restoreTeams(step, side)) return false
    if (side === 'b') await trashUnplaced(store, tree, copies)
    const upkeep = async () => {
      // Sessions that are back on their days may lie in the folder of another mesocycle. This moves or copies them.
      await reconcileTeamPlacements(store, tree)
      if (side === 'b' && step.tm.length) await restoreOriginals(store, tree, step)
    }
    void queueForTree(store, tree, upkeep).catch(() => {})
    return true
  } catch {
    return false
  }
}
