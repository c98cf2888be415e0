import type { Every } from '../base/stored.ts'
import { sameName } from '../base/text.ts'
import { pad2, todayIso } from './dates.ts'

/** A season runs from 1 July to 30 June and is called after its two years: 2025-26. */

/** A time at which a team trains each week, on one or more weekdays. */
export interface TimetableSlot {
  /** Weekdays, 0 for Monday. */
  d: number[]
  /** Start and end, HH:MM or empty. */
  a: string
  b: string
  /** The practice field. */
  c: string
  /** The ids of the mesocycles to which the slot belongs. Without any, it is in the whole season's timetable. */
  m: string[]
}

export interface Mesocycle {
  id: string
  n: string
  /** First and last day. */
  a: string
  b: string
  /** Its colour. */
  c: string
  /** It uses the whole season's timetable. */
  gen?: true
}

export interface Season {
  /** Its name, such as "2025-26". */
  t: string
  /** First and last day. */
  ta: string
  tb: string
  /** The timetable, and the mesocycles. */
  s: TimetableSlot[]
  ms: Mesocycle[]
}

export interface ArchivedSeason extends Season {
  /** When it was archived; 0 if that isn't known. */
  cerrada: number
}

/** A copy of the season's fields alone: teams and archived seasons have others, too. */
export function seasonPart({ t, ta, tb, s, ms }: Season): Every<Season> {
  return structuredClone({ t, ta, tb, s, ms })
}

/** A season as the functions below take it: stored ones may lack their dates. */
type SeasonLike = Partial<Season>

const PHASES = new Map([
  ['Pretemporada', { a: '07-15', b: '08-31', next: 0 }],
  ['1ª vuelta', { a: '09-01', b: '12-22', next: 0 }],
  ['2ª vuelta', { a: '01-07', b: '05-31', next: 1 }],
  ['Final de temporada', { a: '06-01', b: '06-30', next: 1 }],
])

/** The names offered for new mesocycles. */
export const seasonPhases: readonly string[] = [...PHASES.keys()]

export function seasonPhaseDates(phase: string, startYear: number): [first: string, last: string] {
  const dates = PHASES.get(phase)
  if (!dates) return ['', '']
  const year = startYear + dates.next
  return [`${year}-${dates.a}`, `${year}-${dates.b}`]
}

export function seasonOf(date = todayIso()): string {
  const year = Number(date.slice(0, 4))
  return seasonLabel(Number(date.slice(5, 7)) >= 7 ? year : year - 1)
}

export function seasonLabel(startYear: number): string {
  return `${startYear}-${pad2((startYear + 1) % 100)}`
}

export function seasonStartYear(label = seasonOf()): number {
  return Number(label.slice(0, 4))
}

export function seasonBounds(label = seasonOf()): [first: string, last: string] {
  const year = seasonStartYear(label)
  return [`${year}-07-01`, `${year + 1}-06-30`]
}

/** Last season, this one and the next four, with `label` among them. */
export function seasonChoices(label?: string): string[] {
  const current = seasonStartYear()
  const choices = [-1, 0, 1, 2, 3, 4].map(years => seasonLabel(current + years))
  return !label || choices.includes(label) ? choices : [...choices, label].sort()
}

/** The mesocycles that contain the date, the one that began last first. */
export function mesocyclesAt(season: SeasonLike | undefined, date: string): Mesocycle[] {
  return (season?.ms ?? [])
    .filter(({ a, b }) => a && a <= date && date <= b)
    .sort((one, other) => (one.a === other.a ? 0 : one.a < other.a ? 1 : -1))
}

export function mesocycleAt(season: SeasonLike | undefined, date: string): Mesocycle | undefined {
  return mesocyclesAt(season, date)[0]
}

/** Team names are compared without blanks around them and in lower case; accents count. */
export function teamNameKey(name: string | undefined): string {
  return (name ?? '').trim().toLowerCase()
}

export function findTeamByName<T extends { readonly n: string }>(
  teams: readonly T[],
  name: string | undefined,
): T | undefined {
  const key = teamNameKey(name)
  return key ? teams.find(team => teamNameKey(team.n) === key) : undefined
}

/** The team that was meant by a typed name, in which accents are often left out. */
export function typedTeam<T extends { readonly n: string }>(
  teams: readonly T[],
  name: string,
): T | undefined {
  return findTeamByName(teams, name) ?? teams.find(({ n }) => sameName(n, name.trim()))
}

type SeasonOnDate = (Season & { cur: true }) | (ArchivedSeason & { cur: false })

/** The team's season that holds the date; `cur` tells the current one from those archived. */
export function seasonAt(
  team: SeasonLike | undefined,
  archived: readonly ArchivedSeason[],
  date: string,
): SeasonOnDate | undefined {
  if (!team || !date) return undefined
  if (holds(team, date)) {
    const { t = '', ta = '', tb = '', s = [], ms = [] } = team
    return { t, ta, tb, s, ms, cur: true }
  }
  const past = archived.find(season => holds(season, date))
  return past && { ...past, cur: false }
}

function holds(season: SeasonLike, date: string): boolean {
  const { ta, tb } = season
  return (!!ta && !!tb && ta <= date && date <= tb) || mesocyclesAt(season, date).length > 0
}

/** The season and mesocycle of a session, by its team and date; a `season` or `mesocycle` that is given stays. */
export function seasonAndMesocycle(
  teams: readonly (SeasonLike & { readonly n: string })[],
  teamName: string,
  date: string,
  season: string,
  mesocycle: string,
  archived: readonly ArchivedSeason[],
): { s: string; m: string } {
  const team = findTeamByName(teams, teamName)
  const found = seasonAt(team, archived, date)
  return {
    s: season || found?.t || (!date && team?.t) || seasonOf(date || undefined),
    m: mesocycle || mesocycleAt(found, date)?.n || '',
  }
}
