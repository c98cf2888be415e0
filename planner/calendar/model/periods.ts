import type { CalendarView } from '../../core/agenda/calendar-store.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { addDays, isoWeek, weekStart } from '../../core/time/dates.ts'
import { addMonthsToDay, dayNumber, dayToIso } from '../../core/time/day-numbers.ts'
import { type Mesocycle, mesocycleAt } from '../../core/time/seasons.ts'

/** The days from `a` to `b`, both included. Mesocycles have the same fields. */
export interface Period {
  readonly a: string
  readonly b: string
}

export function periodOf(view: CalendarView, date: string): Period {
  switch (view) {
    case 'd':
      return { a: date, b: date }
    case 'w':
      return wholeWeeks({ a: date, b: date })
    case 'm':
      return { a: `${date.slice(0, 7)}-01`, b: dayToIso(addMonthsToDay(dayNumber(date), 1) - 1) }
  }
}

/** Extends a period to whole weeks, from Monday to Sunday. */
export function wholeWeeks({ a, b }: Period): Period {
  return { a: weekStart(a), b: addDays(weekStart(b), 6) }
}

export function daysBetween(from: string, to: string): number {
  return dayNumber(to) - dayNumber(from)
}

export function datesOf({ a, b }: Period): string[] {
  return Array.from({ length: daysBetween(a, b) + 1 }, (_, days) => addDays(a, days))
}

export function mondaysOf(period: Period): string[] {
  return datesOf(wholeWeeks(period)).filter((_, at) => at % 7 === 0)
}

export function contains({ a, b }: Period, date: string): boolean {
  return a <= date && date <= b
}

export function overlaps(one: Period, other: Period): boolean {
  return one.a <= other.b && one.b >= other.a
}

interface WeekInfo {
  /** The week of the year. */
  readonly w: number
  /** The week of the mesocycle, 0 without one. */
  readonly m: number
  readonly mesocycle: Mesocycle | undefined
}

/** A week belongs to the mesocycle of its first day that has one. */
export function weekInfo(team: Team | undefined, monday: string): WeekInfo {
  const mesocycle = datesOf(periodOf('w', monday))
    .map(date => mesocycleAt(team, date))
    .find(Boolean)
  return { w: isoWeek(monday), m: mesocycle ? mesocycleWeek(mesocycle, monday) : 0, mesocycle }
}

export function mesocycleWeek({ a }: Period, monday: string): number {
  return Math.max(1, daysBetween(weekStart(a), monday) / 7 + 1)
}

export function weekTitle({ w, m, mesocycle }: WeekInfo): string {
  return `Semana ${w} del año${mesocycle ? ` · semana ${m} de ${mesocycle.n}` : ''}`
}
