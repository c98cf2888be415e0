import type { CSSProperties, MouseEvent } from 'react'
import './week-view.css'
import { DAY_NAMES_SHORT, weekdayIndex } from '../../core/time/dates.ts'
import { isCoarse } from '../../shell/base/screen.ts'
import { getPageState } from '../actions/page-state.ts'
import { chooseDay } from '../actions/season-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { type DayContent, slotKey } from '../model/days.ts'
import { isDayOff } from '../model/milestones.ts'
import { datesOf, periodOf } from '../model/periods.ts'
import { dayOfMonth } from '../model/texts.ts'
import { BoundaryChips } from './boundary-chips.tsx'
import { dayMarks, isOnDay } from './day-marks.ts'
import { LooseSessionChip, SlotCard } from './slot-card.tsx'

/** The seven days of a date's week; those with nothing in them take little room. */
export function WeekView({ date }: { date: string }) {
  const { calendar } = useShownCalendar()
  const dates = datesOf(periodOf('w', date))
  const columns = dates.map(day =>
    isEmpty(calendar.day(day)) ? 'minmax(min-content, 0.55fr)' : 'minmax(0, 2fr)',
  )
  return (
    <div className="week-grid" style={{ '--columns': columns.join(' ') } as CSSProperties}>
      {dates.map(day => (
        <WeekDay key={weekdayIndex(day)} date={day} />
      ))}
    </div>
  )
}

function WeekDay({ date }: { date: string }) {
  const shown = useShownCalendar()
  const content = shown.calendar.day(date)
  const isOff = isDayOff(shown.calendar.shown, date)
  const choose = () => chooseDay(date)

  // A mouse must click twice to open the day, but only once to choose it for the start or end of a season or mesocycle. When
  // a key presses the button, `detail` is 0.
  function pressHead({ detail }: MouseEvent) {
    if (getPageState().move || isCoarse() || detail !== 1) choose()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a larger place for what the heading's button does
    // biome-ignore lint/a11y/useKeyWithClickEvents: the same
    <div
      {...dayMarks(shown, date, 'week-day', isEmpty(content) && 'empty')}
      onClick={event => getPageState().move && isOnDay(event) && choose()}
      onDoubleClick={event => isOnDay(event) && choose()}
    >
      <button type="button" className="week-day-head" title="Doble clic para ver el día" onClick={pressHead}>
        {DAY_NAMES_SHORT[weekdayIndex(date)]} <b>{dayOfMonth(date)}</b>
      </button>
      <div className="week-day-content">
        <BoundaryChips date={date} />
        {content.s.map(slot => (
          <SlotCard key={slotKey(slot)} slot={slot} />
        ))}
        {content.r.map(session => (
          <LooseSessionChip key={session.id} session={session} />
        ))}
        {isOff ? <p>Día libre</p> : isEmpty(content) && date !== shown.today && <p>–</p>}
      </div>
    </div>
  )
}

function isEmpty({ s, r }: DayContent): boolean {
  return !s.length && !r.length
}
