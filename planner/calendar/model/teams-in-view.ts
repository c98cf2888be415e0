import { ALL_TEAMS } from '../../core/agenda/calendar-store.ts'
import { type Team, teamColors } from '../../core/teams/team-model.ts'
import { type ArchivedSeason, findTeamByName } from '../../core/time/seasons.ts'
import { teamColour } from '../../shell/display/folder-look.ts'

/** Whose calendar is shown. */
export interface TeamsInView {
  /** A team's name, or `ALL_TEAMS`. */
  readonly filter: string
  /** The visible teams that have a name. In a past season, the selected one has that season's dates and timetable. */
  readonly teams: readonly Team[]
  /** Those of them that pass the filter. */
  readonly shown: readonly Team[]
  readonly selected: Team | undefined
  /** The past season that is shown in place of the selected team's current one. */
  readonly archived: ArchivedSeason | undefined
}

/** The team to show: the only one, or else the `chosen` one. If `chosen` names no team, all are shown. */
export function calendarTeamFilter(teams: readonly Team[], chosen: string): string {
  const names = teams.map(team => team.n).filter(Boolean)
  if (names.length === 1) return names[0]!
  return names.includes(chosen) ? chosen : ALL_TEAMS
}

export function teamsInView(
  visible: readonly Team[],
  filter: string,
  archived?: ArchivedSeason,
): TeamsInView {
  const teams = visible
    .filter(team => team.n)
    .map(team => (archived && team.n === filter ? teamInSeason(team, archived) : team))
  const selected = filter === ALL_TEAMS ? undefined : teams.find(team => team.n === filter)
  return { filter, teams, shown: selected ? [selected] : teams, selected, archived }
}

/** The team as it was in a past season. Days off are not archived, so the present ones stay. */
function teamInSeason(team: Team, { t, ta, tb, s, ms }: ArchivedSeason): Team {
  return { ...team, t, ta, tb, s, ms }
}

/** The filter that comes `steps` later, going round "all teams" and each single team. */
export function cycledFilter({ teams, filter }: TeamsInView, steps: number): string {
  const options = [ALL_TEAMS, ...teams.map(team => team.n)]
  return options.at((options.indexOf(filter) + steps) % options.length)!
}

/** The colour of the session's team, or the palette's grey if there is no such team. */
export function sessionColour({ teams }: TeamsInView, session: { readonly team: string }): string {
  const team = findTeamByName(teams, session.team)
  return team ? teamColour(team) : teamColors.at(-1)!
}
