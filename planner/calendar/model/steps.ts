import { stableJson } from '../../core/base/stable-json.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type CalendarPlace,
  getSessionStore,
  normalizePlace,
  placesOfSession,
  type SavedSession,
  sessionStore,
  updateSession,
} from '../../core/sessions/session-store.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { allTeams, visibleTeams } from '../../core/teams/team-store.ts'
import { folderOfSession } from '../../library/filing/chains.ts'
import { slotAfter } from '../../library/filing/follow-timetables.ts'
import { setSessionOfPlace } from '../../library/filing/placements.ts'
import { haveSameExercises, originOf } from '../../library/filing/session-copies.ts'

/** What one operation changed, with the state before (`b`) and after (`a`). */
export interface CalendarUndoStep {
  readonly label: string
  /** `b` or `a` is `undefined` if the placement did not exist then. */
  readonly pl: readonly Change<CalendarPlace | undefined>[]
  readonly tm: readonly Change<TeamSnapshot>[]
  /** The teams as they were when the operation began, by their names. */
  readonly teams: ReadonlyMap<string, Team>
  /** All placements as they were when the operation began. */
  readonly places: readonly CalendarPlace[]
  /** The ids of all sessions that existed when the operation began, including those in the trash. */
  readonly sessions: ReadonlySet<string>
}

interface Change<T> {
  readonly id: string
  readonly b: T
  readonly a: T
}

export type Side = 'b' | 'a'

/** The fields of a team that the calendar can change. They needn't be copied: the stores never change them in place. */
type TeamSnapshot = Pick<Team, 'ta' | 'tb' | 's' | 'ms' | 'off'>

export interface OpenCalendarStep {
  /** To be called before a placement changes. */
  keepPlace(id: string): void
  /** To be called right before a team changes: what another device has changed until then is not part of the step. */
  keepTeams(): void
  /** Returns `undefined` if no placement and no team has changed. */
  close(label: string): CalendarUndoStep | undefined
}

export function openCalendarStep(): OpenCalendarStep {
  const { saved, trash, places } = getSessionStore()
  const sessions = new Set([...saved, ...trash].map(session => session.id))
  const teams = new Map(allTeams().map(team => [team.n, team]))
  const placesBefore = new Map<string, CalendarPlace | undefined>()
  let teamsBefore: Map<string, TeamSnapshot> | undefined
  return {
    keepTeams() {
      teamsBefore ??= snapshotTeams()
    },
    keepPlace(id) {
      if (!placesBefore.has(id)) placesBefore.set(id, placeById(id))
    },
    close(label) {
      const pl = [...placesBefore]
        .map(([id, b]) => ({ id, b, a: placeById(id) }))
        .filter(({ a, b }) => !same(a, b))
      const tm = [...(teamsBefore ? snapshotTeams() : [])]
        .map(([id, a]) => ({ id, b: teamsBefore?.get(id) ?? a, a }))
        .filter(({ a, b }) => !same(a, b))
      return pl.length || tm.length ? { label, pl, tm, teams, places, sessions } : undefined
    },
  }
}

/** Whether all that the step changed is still in the state `stands` ('b' or 'a'), and can be set to the state `writes`. */
export function canApply(step: CalendarUndoStep, stands: Side, writes: Side): boolean {
  const { pl, tm } = step
  const teams = snapshotTeams()
  const sessions = [...getSessionStore().saved, ...trashedCopies(step)]
  const isThere = ({ tid }: CalendarPlace) => sessions.some(({ id }) => id === tid)
  return (
    pl.every(change => same(placeById(change.id), asNow(step, change[stands]))) &&
    pl.every(({ [writes]: place }) => !place || (isThere(asNow(step, place)) && hasTeam(step, place))) &&
    tm.every(change => same(teams.get(change.id), change[stands]))
  )
}

/** Writes all placements in one go: if the page ends, a day that had one session must not be left with two or none. */
export async function writePlaces(store: CloudStore, tree: string, step: CalendarUndoStep, side: Side) {
  if (!step.pl.length) return
  const ids = step.pl.map(({ id }) => id)
  const made = step.pl.flatMap(({ id, [side]: place }) =>
    place ? normalizePlace(id, asNow(step, place)) : [],
  )
  const documents = new Map(made.map(({ id, ...document }) => [id, document]))
  await store.writeDocs(ids.map(id => [`${tree}/cal/${id}`, documents.get(id)]))
  sessionStore.show(tree, ({ places }) => ({
    places: [...places.filter(({ id }) => !ids.includes(id)), ...made],
  }))
}

/**
 * A placement of the step, brought up to date: its team may have a new name and timetable. It keeps its present session:
 * undo steps don't change that, but the upkeep of folders and "Guardar copia" may have replaced it by a copy.
 */
function asNow<P extends CalendarPlace | undefined>({ teams }: CalendarUndoStep, place: P): P {
  if (!place) return place
  const now = placeById(place.id)
  const { tid } = now ?? place
  const was = teams.get(place.team)
  const team = teamOf(was)
  if (!was || !team) return { ...place, tid }
  // A placement that still exists keeps its slot, as no step changes that.
  const sj = now ? now.sj : slotAfter(was, team, place.date, place.sj)
  return { ...place, tid, team: team.n, sj }
}

/** Whether the placement's team still exists. Its id decides that, as another team may have taken its name. */
function hasTeam({ teams }: CalendarUndoStep, { team }: CalendarPlace): boolean {
  const was = teams.get(team)
  return !was || !!teamOf(was)
}

const teamOf = (was: Team | undefined) => allTeams().find(({ id }) => id === was?.id)

/** Returns an empty text, or why the teams were not saved. */
export async function restoreTeams({ tm }: CalendarUndoStep, side: Side): Promise<string> {
  if (!tm.length) return ''
  // The list must include hidden teams: a team that is missing from it is deleted.
  return saveOwnTeams(allTeams().map(team => ({ ...team, ...tm.find(({ id }) => id === team.id)?.[side] })))
}

/** The copies of sessions that were put on days since the step began, by the step or by the upkeep of folders after it. */
export function copiesOnDays({ sessions }: CalendarUndoStep): string[] {
  const { saved } = getSessionStore()
  const copies = saved.filter(session => !sessions.has(session.id) && originOf(session) !== session.id)
  return copies.map(({ id }) => id).filter(id => placesOfSession(id).length)
}

/** Undoes the upkeep's copies: their days get the original session back, unless it or the copy was changed since. */
export async function restoreOriginals(
  store: CloudStore,
  tree: string,
  step: CalendarUndoStep,
): Promise<void> {
  const sessionOf = (id: string | undefined) => getSessionStore().saved.find(session => session.id === id)
  const copies = copiesOnDays(step)
  for (const { id, tid } of copies.flatMap(placesOfSession)) {
    const copy = sessionOf(tid)
    const former = sessionOf(step.places.find(place => place.id === id)?.tid)
    if (!copy || !former || folderOfSession(copy.id) !== folderOfSession(former.id)) continue
    if (await haveSameExercises(store, tree, copy, former))
      await setSessionOfPlace(store, tree, id, former.id)
  }
  await trashUnplaced(store, tree, copies)
}

export async function trashUnplaced(store: CloudStore, tree: string, sessionIds: readonly string[]) {
  for (const id of sessionIds)
    if (!placesOfSession(id).length)
      await updateSession(store, tree, id, session => ({ ...session, delAt: Date.now() }))
}

/** The copies that the step gave to days, and that went to the trash when it was undone. */
function trashedCopies({ pl, sessions }: CalendarUndoStep): SavedSession[] {
  const isFromStep = ({ id }: SavedSession) => !sessions.has(id) && pl.some(({ a }) => a?.tid === id)
  return getSessionStore().trash.filter(isFromStep)
}

export async function restoreCopies(store: CloudStore, tree: string, step: CalendarUndoStep) {
  for (const { id } of trashedCopies(step))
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
