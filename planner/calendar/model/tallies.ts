import { clamp } from '../../../common/clamp.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { type Team, teamColors } from '../../core/teams/team-model.ts'
import type { Calendar } from './calendar.ts'
import { type DaySlot, isPrepared, slotMinutes, whenAndWhere } from './days.ts'
import type { TeamMesocycle } from './milestones.ts'
import { datesOf, daysBetween, type Period } from './periods.ts'
import type { CalendarSession } from './placed-sessions.ts'
import { shortDayMonth } from './texts.ts'

/** The figures of the summaries. Lists keep the order in which their entries first appear. */

interface SlotTally {
  readonly slots: number
  readonly prepared: number
  readonly minutes: number
}

interface TeamTally extends SlotTally {
  readonly team: Team
}

export interface Tally extends SlotTally {
  readonly teams: readonly TeamTally[]
  readonly fields: readonly string[]
  /** The slots from today on that have no session yet. */
  readonly toPrepare: readonly DaySlot[]
  /** Also the loose ones, which have no slot. */
  readonly sessions: readonly CalendarSession[]
  readonly exercises: number
}

export function tally(calendar: Calendar, period: Period, today: string): Tally {
  const days = datesOf(period).map(calendar.day)
  const slots = days.flatMap(day => day.s)
  const sessions = days.flatMap(day => [...day.s.flatMap(slot => slot.tr), ...day.r])
  const fields = slots.flatMap(slot => [whenAndWhere(slot).c, ...slot.tr.map(({ fc = '' }) => fc)])
  return {
    ...slotTally(slots),
    teams: teamTallies(slots),
    fields: [...new Set(fields)].filter(Boolean),
    toPrepare: slots.filter(slot => slot.iso >= today && !isPrepared(slot)),
    sessions,
    exercises: sum(sessions, session => session.count),
  }
}

export function teamTallies(slots: readonly DaySlot[]): TeamTally[] {
  return [...groupBy(slots, slot => slot.q)].map(([team, own]) => ({ team, ...slotTally(own) }))
}

function slotTally(slots: readonly DaySlot[]): SlotTally {
  return { slots: slots.length, prepared: slots.filter(isPrepared).length, minutes: sum(slots, slotMinutes) }
}

/** In how many of the sessions each top category is worked on. */
export function categoryCounts(sessions: readonly CalendarSession[]): Map<string, number> {
  const all = sessions.flatMap(session => topCategories(session.cats))
  return new Map([...groupBy(all, name => name)].map(([name, times]) => [name, times.length]))
}

/** Always the same for a name. */
export function categoryColour(name: string): string {
  let hash = 0
  for (let at = 0; at < name.length; at++) hash = (hash * 31 + name.charCodeAt(at)) >>> 0
  return teamColors[hash % teamColors.length]!
}

export function highestFirst(counts: ReadonlyMap<string, number>, limit: number): [string, number][] {
  return [...counts].sort(([, one], [, other]) => other - one).slice(0, limit)
}

export function percentOf(part: number, whole: number): number {
  return whole ? Math.round((100 * part) / whole) : 0
}

export function sum<T>(items: readonly T[], figure: (item: T) => number): number {
  return items.reduce((total, item) => total + figure(item), 0)
}

export function weeksOf({ a, b }: Period): number {
  return Math.ceil((daysBetween(a, b) + 1) / 7)
}

/** How far a mesocycle has come in time, and how many of its team's slots in it are prepared. */
export function mesocycleProgress(calendar: Calendar, { team, mesocycle }: TeamMesocycle, today: string) {
  const dates = datesOf(mesocycle)
  const elapsed = clamp(daysBetween(mesocycle.a, today) + 1, 0, dates.length)
  const slots = dates.flatMap(date => calendar.day(date).s.filter(slot => slot.q === team))
  const timePercent = percentOf(elapsed, dates.length)
  let timeText = `Semana ${Math.ceil(elapsed / 7)} de ${weeksOf(mesocycle)} · ${timePercent} %`
  if (today < mesocycle.a) timeText = `Empieza el ${shortDayMonth(mesocycle.a)}`
  if (today > mesocycle.b) timeText = 'Terminado'
  return { timeText, timePercent, slots: slots.length, prepared: slots.filter(isPrepared).length }
}
