import { foldText } from '../../../common/text.ts'
import {
  ALL_TEAMS,
  getCalendarStore,
  patchCalendarStore,
  setCalendarTeam,
} from '../../core/agenda/calendar-store.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { formatDateDMY, todayIso } from '../../core/time/dates.ts'
import { seasonOf } from '../../core/time/seasons.ts'
import { blockNamesOf, jumpCalendar } from '../../shell/display/calendar-search-data.ts'
import { calendarSessions, currentCalendar } from './calendar.ts'
import { type DateSuggestion, dateSuggestions } from './date-search.ts'
import { sessionName } from './placed-sessions.ts'

export interface CalendarSuggestion {
  readonly g: 'Equipos' | 'Entrenamientos' | 'Fechas y periodos'
  /** Title and subtitle. */
  readonly t: string
  readonly s: string
  /** Of a session: team, date, start, and the exercise by which it was found. */
  readonly m?: { readonly eq: string; readonly fe: string; readonly h: string; readonly ej: string }
  /** Shows in the calendar what is suggested. */
  go(): void
}

type Matches = (text: string) => boolean

const MOST_TEAMS = 4
const MOST_SESSIONS = 6
const MOST_PERIODS = 4

export function searchWords(query: string): string[] {
  return foldText(query).split(/\s+/).filter(Boolean)
}

export function calendarSuggestions(query: string): CalendarSuggestion[] {
  const words = searchWords(query)
  if (!words.length) return []
  const matches: Matches = text => {
    const folded = foldText(text)
    return words.every(word => folded.includes(word))
  }
  const today = todayIso()
  const dates = dateSuggestions(words.join(' '), getCalendarStore().cd || today, today)
  return [
    ...teamSuggestions(matches),
    ...sessionSuggestions(matches),
    ...[...dates, ...namedPeriods(matches)].map(asCalendarSuggestion),
  ]
}

function teamSuggestions(matches: Matches): CalendarSuggestion[] {
  return visibleTeams()
    .filter(team => matches(team.n))
    .slice(0, MOST_TEAMS)
    .map(({ n }) => ({
      g: 'Equipos',
      t: n,
      s: 'Ver solo este equipo',
      go() {
        setCalendarTeam(n, true)
        patchCalendarStore({ cq: '' })
      },
    }))
}

function sessionSuggestions(matches: Matches): CalendarSuggestion[] {
  const placed = groupBy(calendarSessions(), session => session.tid)
  const rows: CalendarSuggestion[] = []
  for (const session of getSessionStore().saved) {
    if (rows.length >= MOST_SESSIONS) break
    const places = placed.get(session.id)
    const t = sessionName(session)
    // The exercise by which the session is found: empty if its own name matches, `undefined` if nothing does.
    const ej = places && (matches(t) ? '' : blockNamesOf(session).find(matches))
    if (!places || ej === undefined) continue
    for (const { date, team, ts = '' } of places.sort((one, other) => one.date.localeCompare(other.date)))
      rows.push({
        g: 'Entrenamientos',
        t,
        s: '',
        m: { eq: team, fe: formatDateDMY(date), h: ts, ej },
        go: () => jumpCalendar(date, 'd', team || ALL_TEAMS, session.id),
      })
  }
  return rows.slice(0, MOST_SESSIONS)
}

/** The mesocycles of the teams in view, and the mesocycles and seasons of placed sessions; each with its first date. */
function namedPeriods(matches: Matches): DateSuggestion[] {
  const periods = new Map<string, { kind: string; name: string; date: string }>()
  const keepEarliest = (kind: string, name: string, date: string) => {
    const known = periods.get(kind + name)
    if (name && (!known || date < known.date)) periods.set(kind + name, { kind, name, date })
  }
  for (const { n, a } of currentCalendar().shown.flatMap(team => team.ms)) keepEarliest('Mesociclo', n, a)
  for (const { mes, ses, date } of calendarSessions()) {
    keepEarliest('Mesociclo', mes, date)
    keepEarliest('Temporada', ses || seasonOf(date), date)
  }
  return [...periods.values()]
    .filter(({ name }) => matches(name))
    .slice(0, MOST_PERIODS)
    .map(({ kind, name, date }) => ({
      t: name,
      s: `${kind} · desde el ${formatDateDMY(date)}`,
      date,
      view: 'w',
    }))
}

function asCalendarSuggestion({ t, s, date, view }: DateSuggestion): CalendarSuggestion {
  return { g: 'Fechas y periodos', t, s, go: () => jumpCalendar(date, view) }
}
