import { archivedSeasonsOf } from '../../club/base/season-archive.ts'
import { slotsOnDate } from '../../club/base/season-rules.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { slotTimeText, weekdayIndex } from '../../core/time/dates.ts'
import { findTeamByName, seasonAt } from '../../core/time/seasons.ts'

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

/** The slots that a session of the team can take on a date: in past seasons too, and on a day off. */
export function teamSlotsOnDate(teamName: string, date: string): TeamSlotOption[] {
  const team = findTeamByName(visibleTeams(), teamName)
  if (!team || !date) return []
  return slotsOnDate(seasonAt(team, archivedSeasonsOf(team.n), date) ?? team, date)
    .filter(slot => slot.d.includes(weekdayIndex(date)))
    .map(({ _j, a, b, c }) => ({ j: _j, t: slotTimeText({ a, b }) || 'Sin hora', a, b, c }))
}
