import { stableJson } from '../../core/base/stable-json.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type CalendarPlace,
  deletePlace,
  getSessionStore,
  placesOfSession,
  type SavedSession,
  savePlace,
  updateSession,
} from '../../core/sessions/session-store.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { allTeams, visibleTeams } from '../../core/teams/team-store.ts'
import { folderOfSession } from '../../library/filing/chains.ts'
import { slotAfter } from '../../library/filing/follow-timetables.ts'
import { haveSameExercises, originById, originOf } from '../../library/filing/session-copies.ts'

/** What one operation changed, with the state before (`b`) and after (`a`). */
export interface CalendarUndoStep {
  readonly label: string
  /** A side is absent where the placement did not exist. */
  readonly pl: readonly Change<CalendarPlace | undefined>[]
  readonly tm: readonly Change<TeamSnapshot>[]
  /** The sessions that it created. */
  readonly cp: readonly string[]
  /** When it began. */
  readonly at: number
  /** The teams as they were then, by their names. */
  readonly teams: ReadonlyMap<string, Team>
  /** All placements as they were then. */
  readonly places: readonly CalendarPlace[]
}

interface Change<T> {
  readonly id: string
  readonly b: T
  readonly a: T
}

export type Side = 'b' | 'a'

/** What the calendar can change of a team. The stores replace their records, so none needs copying. */
type TeamSnapshot = Pick<Team, 'ta' | 'tb' | 's' | 'ms' | 'off'>

export interface OpenCalendarStep {
  /** To be called before a placement changes. */
  keepPlace(id: string): void
  /** Nothing when no placement and no team has changed. */
  close(label: string): CalendarUndoStep | undefined
}

export function openCalendarStep(): OpenCalendarStep {
  const at = Date.now()
  const teamsThen = new Map(allTeams().map(team => [team.n, team]))
  const places = new Map<string, CalendarPlace | undefined>()
  const teams = snapshotTeams()
  const { saved, trash, places: placesThen } = getSessionStore()
  const sessions = new Set([...saved, ...trash].map(session => session.id))
  return {
    keepPlace(id) {
      if (!places.has(id)) places.set(id, placeById(id))
    },
    close(label) {
      const pl = [...places].map(([id, b]) => ({ id, b, a: placeById(id) })).filter(({ a, b }) => !same(a, b))
      const tm = [...snapshotTeams()]
        .map(([id, a]) => ({ id, b: teams.get(id) ?? a, a }))
        .filter(({ a, b }) => !same(a, b))
      // Not every session that has appeared meanwhile: a reload may have brought another device's.
      const cp = pl.flatMap(({ a, b }) => (a && !b && !sessions.has(a.tid) ? a.tid : []))
      return pl.length || tm.length
        ? { label, pl, tm, cp, at, teams: teamsThen, places: placesThen }
        : undefined
    },
  }
}

/** Whether everything that the step touches stands as on one side of it, and can be as on the other. */
export function canApply(step: CalendarUndoStep, stands: Side, writes: Side): boolean {
  const { pl, tm, cp } = step
  const teams = snapshotTeams()
  const { saved, trash } = getSessionStore()
  const isThere = ({ tid }: CalendarPlace) =>
    saved.some(({ id }) => id === tid) || (cp.includes(tid) && trash.some(({ id }) => id === tid))
  return (
    pl.every(change => same(placeById(change.id), asNow(step, change[stands]))) &&
    pl.every(({ [writes]: place }) => !place || (isThere(asNow(step, place)) && hasTeam(step, place))) &&
    tm.every(change => same(teams.get(change.id), change[stands]))
  )
}

export async function writePlaces(store: CloudStore, tree: string, step: CalendarUndoStep, side: Side) {
  for (const { id, [side]: place } of step.pl)
    await (place ? savePlace(store, tree, asNow(step, place)) : deletePlace(store, tree, id))
}

/**
 * A placement as the step would have left it by now: teams may have new names and timetables, and the upkeep of folders
 * hands it to its session's copy in another folder, which changes nothing of the day.
 */
function asNow<P extends CalendarPlace | undefined>({ teams }: CalendarUndoStep, place: P): P {
  if (!place) return place
  const now = placeById(place.id)
  const tid = now && originById(now.tid) === originById(place.tid) ? now.tid : place.tid
  const was = teams.get(place.team)
  const team = teamOf(was)
  if (!was || !team) return { ...place, tid }
  // No step moves a placement to another slot.
  const sj = now || place.sj === undefined ? now?.sj : slotAfter(was, team, place.date, place.sj)
  return { ...place, tid, team: team.n, sj }
}

/** Its name may be another team's since it was removed. */
function hasTeam({ teams }: CalendarUndoStep, { team }: CalendarPlace): boolean {
  const was = teams.get(team)
  return !was || !!teamOf(was)
}

const teamOf = (was: Team | undefined) => allTeams().find(({ id }) => id === was?.id)

/** Returns an empty text, or why the teams were not saved. */
export async function restoreTeams({ tm }: CalendarUndoStep, side: Side): Promise<string> {
  if (!tm.length) return ''
  // Hidden teams too: whoever is missing from the list is deleted.
  return saveOwnTeams(allTeams().map(team => ({ ...team, ...tm.find(({ id }) => id === team.id)?.[side] })))
}

/** The sessions that the step created, or the upkeep since for the days that it placed or filed anew. */
export function createdSessions({ pl, tm, cp, at }: CalendarUndoStep): string[] {
  const handedTo = pl.flatMap(({ id, a, b }) => {
    const now = b ? undefined : placeById(id)
    return now && now.tid !== a?.tid ? now.tid : []
  })
  const isRefiled = (session: SavedSession) =>
    tm.length > 0 && originOf(session) !== session.id && placesOfSession(session.id).length > 0
  const isCreated = (session: SavedSession) =>
    cp.includes(session.id) ||
    (session.savedAt >= at && (handedTo.includes(session.id) || isRefiled(session)))
  const { saved } = getSessionStore()
  return saved.filter(isCreated).map(session => session.id)
}

/** Days that had one session until the upkeep gave some of them a copy have it again, unless either was changed since. */
export async function rejoinDays(
  store: CloudStore,
  tree: string,
  { places }: CalendarUndoStep,
  copies: readonly string[],
): Promise<void> {
  const sessionOf = (id: string | undefined) => getSessionStore().saved.find(session => session.id === id)
  for (const place of copies.flatMap(placesOfSession)) {
    const copy = sessionOf(place.tid)
    const former = sessionOf(places.find(({ id }) => id === place.id)?.tid)
    if (!copy || !former || copy === former || folderOfSession(copy.id) !== folderOfSession(former.id))
      continue
    if (await haveSameExercises(store, tree, copy, former))
      await savePlace(store, tree, { ...place, tid: former.id })
  }
}

/** Those that another placement uses by now stay. */
export async function trashUnplaced(store: CloudStore, tree: string, sessionIds: readonly string[]) {
  for (const id of sessionIds)
    if (!placesOfSession(id).length)
      await updateSession(store, tree, id, session => ({ ...session, delAt: Date.now() }))
}

export async function restoreCreatedSessions(store: CloudStore, tree: string, { cp }: CalendarUndoStep) {
  for (const { id } of getSessionStore().trash.filter(session => cp.includes(session.id)))
    await updateSession(store, tree, id, ({ delAt, ...session }) => session)
}

export function placeById(id: string): CalendarPlace | undefined {
  return getSessionStore().places.find(place => place.id === id)
}

function snapshotTeams(): Map<string, TeamSnapshot> {
  return new Map(visibleTeams().map(({ id, ta, tb, s, ms, off }) => [id, { ta, tb, s, ms, off }]))
}

function same(one: unknown, other: unknown): boolean {
  return stableJson(one) === stableJson(other)
}
