import { useSyncExternalStore } from 'react'
import { archivedSeasonsOf, seasonArchive } from '../../club/base/season-archive.ts'
import { calendarStore, getCalendarStore } from '../../core/agenda/calendar-store.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { getSessionStore, sessionStore } from '../../core/sessions/session-store.ts'
import { allTeams, teamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { teamNameKey } from '../../core/time/seasons.ts'
import { type DayContent, dayContent } from './days.ts'
import { type CalendarSession, joinPlacedSessions, sessionName } from './placed-sessions.ts'
import { calendarTeamFilter, type TeamsInView, teamsInView } from './teams-in-view.ts'

/** What the calendar shows until its data or the choice of teams changes. Each day is worked out only once. */
export interface Calendar extends TeamsInView {
  /** The sessions of the teams in view on a date. */
  placedOn(date: string): readonly CalendarSession[]
  day(date: string): DayContent
}

function makeCalendar(view: TeamsInView, sessions: readonly CalendarSession[]): Calendar {
  // A single team filters nothing: nobody could choose "all teams" to see the sessions of unlisted teams.
  const team = view.teams.length > 1 && view.selected && teamNameKey(view.selected.n)
  const inView = team ? sessions.filter(session => teamNameKey(session.team) === team) : sessions
  const byDate = groupBy(inView, session => session.date)
  const placedOn = (date: string) => byDate.get(date) ?? []
  const days = new Map<string, DayContent>()
  return {
    ...view,
    placedOn,
    day(date) {
      const content = days.get(date) ?? dayContent(view.shown, placedOn(date), date)
      days.set(date, content)
      return content
    },
  }
}

/** The calendar of the profile that is shown: the same object until something in it changes. */
export function currentCalendar(): Calendar {
  const { ct, sv } = getCalendarStore()
  const teams = visibleTeams()
  const filter = calendarTeamFilter(teams, ct)
  const archived = sv?.team === filter ? archivedSeasonsOf(filter).find(({ t }) => t === sv.t) : undefined
  return calendarOf(viewOf(teams, filter, archived), calendarSessions())
}

export function useCalendar(): Calendar {
  return useSyncExternalStore(subscribe, currentCalendar)
}

/** All sessions on the calendar but those of hidden teams, whatever the filter. */
export function calendarSessions(): readonly CalendarSession[] {
  const { saved, places } = getSessionStore()
  return sessionsOf(saved, places, allTeams())
}

export function placedSession(placeId: string): CalendarSession | undefined {
  return calendarSessions().find(session => session.id === placeId)
}

export function placedSessionLabel(placeId: string): string {
  return `«${sessionName(placedSession(placeId))}»`
}

const viewOf = keepLast(teamsInView)
const calendarOf = keepLast(makeCalendar)
const sessionsOf = keepLast((saved: Joined[0], places: Joined[1], teams: ReturnType<typeof allTeams>) =>
  joinPlacedSessions(
    saved,
    places,
    teams.filter(team => team.hid).map(team => team.n),
  ),
)

type Joined = Parameters<typeof joinPlacedSessions>

function subscribe(changed: () => void): () => void {
  const stops = [calendarStore, sessionStore, teamStore, seasonArchive].map(store => store.subscribe(changed))
  return () => {
    for (const stop of stops) stop()
  }
}

/** Returns the last result again while the arguments are the same objects. */
function keepLast<Args extends unknown[], Result>(compute: (...args: Args) => Result) {
  let last: { args: Args; result: Result } | undefined
  return (...args: Args): Result => {
    if (!last?.args.every((arg, at) => arg === args[at])) last = { args, result: compute(...args) }
    return last.result
  }
}
