import type { CalendarView } from '../../core/agenda/calendar-store.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { capitalize, isoWeek, shortDateLabel, weekStart } from '../../core/time/dates.ts'
import { mesocycleAt } from '../../core/time/seasons.ts'
import { mesocycleWeek, periodOf } from './periods.ts'
import { dayOfMonth, dotted, monthName, shortDayMonth, shortWeekday } from './texts.ts'

interface PeriodTitle {
  /** The middle part is stressed. */
  readonly title: readonly [before: string, stressed: string, after: string]
  readonly subtitle: string
}

/** The header's title and subtitle for the day, week or month of a date. Without a `team`, all teams are shown. */
export function periodTitle(view: CalendarView, date: string, team: Team | undefined): PeriodTitle {
  const { a, b } = periodOf(view, date)
  const month = capitalize(monthName(date))
  const monthAndYear = `${month} ${date.slice(0, 4)}`
  const w = isoWeek(date)
  const mesocycle = mesocycleAt(team, date)
  const m = mesocycle && mesocycleWeek(mesocycle, weekStart(date))
  const first = monthName(a) === monthName(b) ? dayOfMonth(a) : shortDayMonth(a)
  switch (view) {
    case 'd':
      return {
        title: [`${shortWeekday(date)} `, String(dayOfMonth(date)), ` ${monthName(date).slice(0, 3)}`],
        subtitle: dotted(monthAndYear, `Semana ${w}`, mesocycle?.n, m && `semana ${m}`),
      }
    case 'w':
      return {
        title: ['Semana ', String(w), ''],
        subtitle: dotted(`${first} – ${shortDateLabel(b)}`, !team && 'Todos los equipos'),
      }
    case 'm':
      return {
        title: ['', month, ''],
        subtitle: dotted(monthAndYear, `Semanas ${isoWeek(a)} – ${isoWeek(b)}`),
      }
  }
}
