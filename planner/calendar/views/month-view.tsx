import type { MouseEvent, ReactNode } from 'react'
import './month-view.css'
import type { Spot } from '../../core/profile/editor-opening.ts'
import { DAY_LETTERS, weekdayIndex } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { isCoarse } from '../../shell/base/screen.ts'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { type CalendarDialog, getPageState, openDialog } from '../actions/page-state.ts'
import { chooseDay } from '../actions/season-actions.ts'
import { spotOf } from '../actions/session-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { type DaySlot, slotKey } from '../model/days.ts'
import { isDayOff } from '../model/milestones.ts'
import { contains, datesOf, periodOf, weekInfo, weekTitle, wholeWeeks } from '../model/periods.ts'
import { type CalendarSession, sessionName } from '../model/placed-sessions.ts'
import { sum } from '../model/tallies.ts'
import { sessionColour } from '../model/teams-in-view.ts'
import { dayAndMonth, dayOfMonth, dotted } from '../model/texts.ts'
import { BoundaryChips } from './boundary-chips.tsx'
import { dayMarks, isOnDay } from './day-marks.ts'

const MOST_CHIPS = 3

/** The whole weeks that cover a date's month. */
export function MonthView({ date }: { date: string }) {
  const { highlight } = useShownCalendar()
  const month = periodOf('m', date)
  return (
    <div className={classes('month-grid', highlight?.m && 'cbus-m')}>
      {DAY_LETTERS.map(letter => (
        <p key={letter} aria-hidden="true">
          {letter}
        </p>
      ))}
      {datesOf(wholeWeeks(month)).map(day => (
        <MonthDay key={day} date={day} isOutside={!contains(month, day)} />
      ))}
    </div>
  )
}

function MonthDay({ date, isOutside }: { date: string; isOutside: boolean }) {
  const shown = useShownCalendar()
  const { s: slots, r: loose } = shown.calendar.day(date)
  const hiddenCount = slots.length + loose.length - MOST_CHIPS
  const isMonday = weekdayIndex(date) === 0

  // A mouse must click twice, unless the coach is choosing a day for the start or end of a season or mesocycle. When a key
  // presses the button, `detail` is 0.
  function click(event: MouseEvent) {
    if (getPageState().move || isCoarse() || event.detail !== 1) chooseDay(date)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a larger place for what the number's button does
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <div
      {...dayMarks(shown, date, 'month-day', isOutside && 'outside', isMonday && 'monday')}
      title="Doble clic para ver la semana"
      onClick={event => isOnDay(event) && click(event)}
    >
      <div className="month-day-top">
        <button
          type="button"
          className="month-day-number"
          aria-label={dayAndMonth(date) + (slots.length ? `, ${slots.length} sesiones` : '')}
          onClick={click}
        >
          <b>{dayOfMonth(date)}</b>
        </button>
        {isMonday && <WeekBadge monday={date} />}
      </div>
      <BoundaryChips date={date} short />
      {isDayOff(shown.calendar.shown, date) && <small title="Día sin entrenamiento">Libre</small>}
      {slots.slice(0, MOST_CHIPS).map(slot => (
        <SlotChip key={slotKey(slot)} slot={slot} />
      ))}
      {loose.slice(0, Math.max(0, MOST_CHIPS - slots.length)).map(session => (
        <LooseChip key={session.id} session={session} />
      ))}
      {hiddenCount > 0 && <small>+{hiddenCount} más</small>}
    </div>
  )
}

function WeekBadge({ monday }: { monday: string }) {
  const week = weekInfo(useShownCalendar().calendar.selected, monday)
  const { w, m, mesocycle } = week
  return (
    <span
      className="month-week"
      title={dotted(`Semana ${w}`, m && `semana ${m} del mesociclo`, weekTitle(week))}
    >
      {w} {mesocycle && <b style={colourStyle(mesocycle.c)}>M{m}</b>}
    </span>
  )
}

function SlotChip({ slot }: { slot: DaySlot }) {
  const { q: team, x, tr: sessions } = slot
  const [first, second] = sessions
  const spot = spotOf(slot)
  const chip = { date: slot.iso, colour: teamColour(team), head: first?.ts || x.a || '·' }
  if (!first) {
    const label = `Añadir entrenamiento a la sesión de las ${x.a} de ${team.n}`
    const action: ChipAction = { title: 'Añadir entrenamiento', label, dialog: { k: 'add', spot } }
    return (
      <Chip {...chip} kind="empty" action={action}>
        {team.n}
      </Chip>
    )
  }
  return (
    <Chip
      {...chip}
      kind="prepared"
      minutes={sum(sessions, session => session.total)}
      action={second ? undefined : changeAction(first, spot)}
    >
      {second ? `${sessions.length} entrenamientos` : sessionName(first)}
    </Chip>
  )
}

function LooseChip({ session }: { session: CalendarSession }) {
  const { calendar } = useShownCalendar()
  const { date, team, ts, total, extra: x } = session
  return (
    <Chip
      kind="loose"
      date={date}
      colour={sessionColour(calendar, session)}
      head={ts || sessionName(session)}
      minutes={ts ? total : 0}
      action={changeAction(session, { iso: date, team, x })}
    >
      {ts && sessionName(session)}
    </Chip>
  )
}

interface ChipAction {
  readonly title: string
  readonly label: string
  readonly dialog: CalendarDialog
}

function changeAction(session: CalendarSession, spot: Spot): ChipAction {
  return {
    title: 'Quitar o cambiar este entrenamiento',
    label: `Entrenamiento «${sessionName(session)}»: quitarlo o cambiarlo`,
    dialog: { k: 'placed', id: session.id, spot },
  }
}

interface ChipProps {
  kind: 'prepared' | 'empty' | 'loose'
  date: string
  colour: string
  head: string
  minutes?: number
  action: ChipAction | undefined
  /** The second line, for which phones have no room. */
  children: ReactNode
}

function Chip({ kind, date, colour, head, minutes, action, children }: ChipProps) {
  const { readOnly } = useShownCalendar()
  const look = { className: `month-chip ${kind}`, style: colourStyle(colour) }
  const lines = (
    <>
      <span>
        <b>{head}</b>
        {!!minutes && (
          <>
            <i> · </i>
            <span>{minutes} min</span>
          </>
        )}
      </span>{' '}
      {children && <small>{children}</small>}
    </>
  )
  if (readOnly || !action) return <span {...look}>{lines}</span>
  return (
    <button
      type="button"
      {...look}
      title={action.title}
      aria-label={action.label}
      // Chips leave little else of a day to tap. So while the coach is choosing a day for the start or end of a season
      // or mesocycle, a tap on a chip chooses its day.
      onClick={() => (getPageState().move ? chooseDay(date) : openDialog(action.dialog))}
    >
      {lines}
    </button>
  )
}
