import { archivedSeasonsOf } from '../../club/base/season-archive.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { slotTimeText } from '../../core/time/dates.ts'
import { findTeamByName, seasonAt } from '../../core/time/seasons.ts'
import { slotsOf } from '../../library/filing/follow-timetables.ts'
import { slotOf } from './days.ts'

export interface TeamSlotOption {
  /** Its index in the timetable. */
  readonly j: number
  /** Its time, as it is shown. */
  readonly t: string
  /** Start, end and field. */
  readonly a: string
  readonly b: string
  readonly c: string
}

/** The slots that a session of the team can take on a date, sorted by start. Past seasons and days off have them, too. */
export function teamSlotsOnDate(teamName: string, date: string): TeamSlotOption[] {
  const team = findTeamByName(visibleTeams(), teamName)
  if (!team || !date) return []
  const slots = slotsOf(seasonAt(team, archivedSeasonsOf(team.n), date) ?? team, date)
  return slots.map(({ _j, a, b, c }) => ({ j: _j, t: slotTimeText({ a, b }) || 'Sin hora', a, b, c }))
}

/** Whether both put the same session into the same slot of the same day. */
export function isSamePlacement(one: CalendarPlace, other: CalendarPlace): boolean {
  if (one.tid !== other.tid || one.date !== other.date || one.team !== other.team) return false
  const slots = teamSlotsOnDate(one.team, one.date)
  return one.sj === other.sj || slotOf(one, slots) === slotOf(other, slots)
}
