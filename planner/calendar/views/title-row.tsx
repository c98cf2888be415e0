import './title-row.css'
import { useStore } from 'zustand'
import { useApp } from '../../core/profile/context.ts'
import { UndoRedoButtons } from '../../editing/widgets/undo-redo-buttons.tsx'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { FittedName } from '../../shell/controls/fitted-name.tsx'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { nextUnpreparedSession } from '../actions/session-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { cycleTeam } from '../gestures/swipe.ts'
import { calendarHistory, isDoneMessage, redoCalendarStep, undoCalendarSteps } from '../model/history.ts'
import { SeasonSelector } from './season-selector.tsx'

/** Whose calendar it is, and the buttons that float on narrow screens. */
export function TitleRow() {
  const { calendar, readOnly } = useShownCalendar()
  const { teams, selected } = calendar
  return (
    <div className="calendar-title">
      <div className="calendar-title-name">
        <h2 className="kh">Calendario</h2>
        {teams.length > 0 && <i aria-hidden="true">/</i>}
        {teams.length > 1 ? (
          <TeamStepper />
        ) : (
          selected && <FittedName className="calendar-team" nombre={selected.n} />
        )}
      </div>
      <SeasonSelector />
      {!readOnly && (
        <div className="calendar-buttons">
          <HistoryButtons />
          <Button tipo="acento" onClick={nextUnpreparedSession}>
            <span className="plus-text">+ Próxima sesión</span>
          </Button>
        </div>
      )}
    </div>
  )
}

function TeamStepper() {
  const { teams, selected } = useShownCalendar().calendar
  return (
    // biome-ignore lint/a11y/useSemanticElements: two buttons are no form
    <div className="team-stepper" role="group" aria-label="Equipo">
      <button
        type="button"
        className="calendar-icon-button"
        aria-label="Equipo anterior"
        onClick={() => cycleTeam(-1)}
      >
        <Icon k="cl" z={20} />
      </button>
      <div aria-live="polite">
        <FittedName className="calendar-team" nombre={selected?.n ?? 'Todos'} />
        <span className="team-stepper-dots">
          {[undefined, ...teams].map(team => (
            <i key={team?.id ?? ''} className={classes(team === selected && 'on')} />
          ))}
        </span>
      </div>
      <button
        type="button"
        className="calendar-icon-button"
        aria-label="Equipo siguiente"
        onClick={() => cycleTeam(1)}
      >
        <Icon k="cr" z={20} />
      </button>
    </div>
  )
}

const RECENT_STEPS = 5

function HistoryButtons() {
  const { store, dataPath } = useApp()
  const { undoSteps, redoSteps } = useStore(calendarHistory)
  if (!undoSteps.length && !redoSteps.length) return null
  const undo = (count: number) => showAnswer(undoCalendarSteps(store, dataPath(), count))
  return (
    <UndoRedoButtons
      u={{
        canUndo: undoSteps.length > 0,
        canRedo: redoSteps.length > 0,
        recent: undoSteps
          .slice(-RECENT_STEPS)
          .map(step => step.label)
          .reverse(),
        undo: () => undo(1),
        redo: () => showAnswer(redoCalendarStep(store, dataPath())),
        jump: index => undo(index + 1),
      }}
    />
  )
}

async function showAnswer(answer: Promise<string>): Promise<void> {
  const text = await answer.catch(() => 'No se pudo hacer')
  if (isDoneMessage(text)) popToast(text)
  else if (text) popWarning(text)
}
