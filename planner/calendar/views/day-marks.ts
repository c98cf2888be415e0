import type { CSSProperties, MouseEvent } from 'react'
import './day-marks.css'
import { weekdayIndex } from '../../core/time/dates.ts'
import { mesocyclesAt } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { teamColour } from '../../shell/display/folder-look.ts'
import type { ShownCalendar } from '../actions/shown-calendar.ts'
import { isDayOff } from '../model/milestones.ts'
import { contains } from '../model/periods.ts'
import type { CalendarSession } from '../model/placed-sessions.ts'

/** The props of a day's element, the same in all views: its date for the long press, its colours, the mark of a search. */
export function dayMarks(
  { calendar, today, highlight }: ShownCalendar,
  date: string,
  ...more: (string | false)[]
) {
  const { selected, shown } = calendar
  const [first, second] = mesocyclesAt(selected, date)
  const season = selected?.ta && contains({ a: selected.ta, b: selected.tb }, date) && teamColour(selected)
  return {
    'data-dd': date,
    'aria-current': date === today ? ('date' as const) : undefined,
    style: {
      '--mesocycle': first?.c,
      '--second': second?.c,
      '--season': season || undefined,
    } as CSSProperties,
    className: classes(
      ...more,
      first?.c && 'msbg',
      second?.c && 'msx',
      isDayOff(shown, date) && 'dlibre',
      season && 'seabg',
      weekdayIndex(date) > 4 && 'wke',
      highlight && !highlight.tid && !highlight.m && contains(highlight, date) && 'cbus',
    ),
  }
}

/** Whether a search has led to this session. */
export function isFound({ highlight }: ShownCalendar, session: CalendarSession): boolean {
  return highlight?.tid === session.tid && contains(highlight, session.date)
}

/** Whether a click was on the day itself, not on a button or field in it. */
export function isOnDay(event: MouseEvent): boolean {
  return !(event.target as Element).closest('button, a, input, textarea, select')
}
