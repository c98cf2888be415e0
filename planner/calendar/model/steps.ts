import { stableJson } from '../../core/base/stable-json.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type CalendarPlace,
  deletePlace,
  getSessionStore,
  placesOfSession,
  savePlace,
  updateSession,
} from '../../core/sessions/session-store.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { allTeams, visibleTeams } from '../../core/teams/team-store.ts'

/** What one operation changed, with the state before (`b`) and after (`a`). */
export interface CalendarUndoStep {
  readonly label: string
  /** A side is absent where the placement did not exist. */
  readonly pl: readonly Change<CalendarPlace | undefined>[]
  /** Teams are known by their names. */
  readonly tm: readonly Change<TeamSnapshot>[]
  /** The sessions that it created. */
  readonly cp: readonly string[]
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
  const places = new Map<string, CalendarPlace | undefined>()
  const teams = snapshotTeams()
  const { saved, trash } = getSessionStore()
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
      return pl.length || tm.length ? { label, pl, tm, cp } : undefined
    },
  }
}

/** Whether everything that the step touches stands as on that side of it. */
export function standsAt({ pl, tm }: CalendarUndoStep, side: Side): boolean {
  const teams = snapshotTeams()
  return (
    pl.every(change => same(placeById(change.id), change[side])) &&
    tm.every(change => same(teams.get(change.id), change[side]))
  )
}

export async function writePlaces(store: CloudStore, tree: string, step: CalendarUndoStep, side: Side) {
  for (const { id, [side]: place } of step.pl)
    await (place ? savePlace(store, tree, place) : deletePlace(store, tree, id))
}

/** Returns an empty text, or why the teams were not saved. */
export async function restoreTeams({ tm }: CalendarUndoStep, side: Side): Promise<string> {
  if (!tm.length) return ''
  // Hidden teams too: whoever is missing from the list is deleted.
  return saveOwnTeams(allTeams().map(team => ({ ...team, ...tm.find(({ id }) => id === team.n)?.[side] })))
}

/** Those that another placement uses by now stay. */
export async function trashCreatedSessions(store: CloudStore, tree: string, { cp }: CalendarUndoStep) {
  for (const { id } of getSessionStore().saved.filter(session => cp.includes(session.id)))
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
  return new Map(visibleTeams().map(({ n, ta, tb, s, ms, off }) => [n, { ta, tb, s, ms, off }]))
}

function same(one: unknown, other: unknown): boolean {
  return stableJson(one) === stableJson(other)
}
