import { recordCalendarStep } from '../../../calendar/model/history.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { flagOf, maybeNumberOf, textOf, withoutEmpty } from '../../../core/base/stored.ts'
import {
  type CalendarPlace,
  deletePlace,
  getSessionStore,
  placeStillOn,
  placesOfSession,
  savePlace,
} from '../../../core/sessions/session-store.ts'
import { formatDateDMY, todayIso } from '../../../core/time/dates.ts'
import { chainOfFolder, folderOfSession } from '../../../library/filing/chains.ts'
import {
  needSeparateSessions,
  reconcileTeamPlacements,
  setSessionOfPlace,
} from '../../../library/filing/placements.ts'
import { originById } from '../../../library/filing/session-copies.ts'
import { queueForTree } from '../../../shell/frame/follow-teams.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { mergedSession } from './merged-session.ts'
import { defaultSessionName } from './session-names.ts'
import { headerOf, headerOfPlace, noOwnSlot, type SessionEditorState } from './session-state.ts'

/** The calendar day of the session in an open editor: what other devices have made of it, and how a save changes it. */

/**
 * The session that a save changes: usually the opened one. If another has taken over its day, it is the other one, but only
 * when the editor was opened from the calendar (`onDay`), or when the other is a copy of the opened one.
 */
export function sessionOfDay({ cur, pid, onDay }: Pick<SessionEditorState, 'cur' | 'pid' | 'onDay'>): string {
  const holder = getSessionStore().places.find(place => place.id === pid)?.tid
  return holder && (onDay || originById(holder) === originById(cur)) ? holder : cur
}

/** Whether the session has lost the day that it is edited for, but has others: the edits aren't meant for those. */
export function hasLostDay({ cur, pid, date, onDay }: SessionEditorState): boolean {
  const isGone = !!pid && !date && !getSessionStore().places.some(place => place.id === pid)
  return onDay && isGone && placesOfSession(cur).length > 0
}

/** The note for a session that another device has taken off its day, `date`; else empty. */
export function noteOfLostDay(session: SessionEditorState, date = ''): string {
  if (session.date || !date) return ''
  const becomesOther = hasLostDay(session) ? ' Lo que escribas se guardará como otro entrenamiento.' : ''
  return `Otro dispositivo lo ha quitado del ${formatDateDMY(date)}.${becomesOther}`
}

/**
 * The session with the header that is now stored in its calendar place. If it was opened from a list and has lost its day,
 * it gets the nearest of its other days.
 */
export function withCurrentHeader({ tree }: EditorHost, seen: SessionEditorState): SessionEditorState {
  const { tree: shown, loaded, places } = getSessionStore()
  if (!loaded || shown !== tree) return seen
  const { cur, pid, date, onDay } = seen
  const noDay = { ...seen, ...noOwnSlot, date: '', ses: '', mes: '', pid: '' }
  const linked = places.find(({ id }) => id === pid)
  if (linked) {
    // Another device has saved the session as a copy, which has taken over the day.
    const isTaken = cur && linked.tid !== sessionOfDay(seen)
    return isTaken ? noDay : { ...seen, ...headerOfPlace(linked) }
  }
  const nearest = nearestPlace(cur)
  const onNearest = nearest && { ...seen, ...headerOfPlace(nearest) }
  // Without a day, the session belongs to the team of its folder, even if another device has moved it there.
  if (!pid) return onNearest ?? { ...seen, ...chainOfFolder(folderOfSession(cur)) }
  // A session that had already been taken off its day stays without one.
  if (!date) return seen
  if (onNearest && !onDay) return onNearest
  // The session keeps its old `pid`: without one, it would take one of its other days.
  return placesOfSession(cur).length ? { ...noDay, pid } : noDay
}

/** The next day on which a session takes place, else the last on which it did. */
function nearestPlace(sessionId: string): CalendarPlace | undefined {
  const dated = placesOfSession(sessionId)
    .filter(place => place.date)
    .sort((one, other) => one.date.localeCompare(other.date))
  return dated.find(place => place.date >= todayIso()) ?? dated.at(-1)
}

/** Applies the changes of the header between `seen` and `made` to the header that is now stored in the calendar place. */
export function withCurrentPlace(
  host: EditorHost,
  seen: SessionEditorState,
  made: SessionEditorState,
): SessionEditorState {
  const { blocks } = made
  return mergedSession(withCurrentHeader(host, { ...seen, blocks }), { ...seen, blocks }, made)
}

/** Writes the calendar days of the sessions that one editor saves. */
export function createSessionDays(host: EditorHost) {
  const { store, tree } = host
  /** For each calendar place that a copy made in this editor has taken over: the session that had it before. */
  const formerOwners = new Map<string, string>()

  function fileDays(): Promise<void> {
    return queueForTree(store, tree, () => reconcileTeamPlacements(store, tree)).catch(() => {})
  }

  async function placeOrTakeOff(session: SessionEditorState, newPlace: string): Promise<string> {
    const { cur, pid, date } = session
    if (date) return placeSession(host, session, newPlace)
    const places = placesOfSession(cur)
    if (places.some(({ id }) => id === pid)) await deletePlace(store, tree, pid)
    // With an empty `pid`, the editor takes over the next day that any device gives the session. The `pid` is kept if there
    // are other days, which the editor would take over at once.
    return placesOfSession(cur).length ? pid : ''
  }

  /** The first save of a new session may replace another session on its day. The calendar's undo can take that back. */
  async function placeOrReplace(session: SessionEditorState, newPlace: string): Promise<string> {
    const { spot } = host.opening
    const { cur, date, team } = session
    if (!spot?.old || spot.iso !== date || (spot.team && spot.team !== team))
      return placeOrTakeOff(session, newPlace)
    const label = `Cambiado por «${defaultSessionName(cur)}» al ${formatDateDMY(date)}`
    return recordCalendarStep(label, async () => {
      const pid = await placeSession(host, session, newPlace, placeStillOn(date, spot.old))
      host.opening = { ...host.opening, spot: { ...spot, old: undefined } }
      return pid
    })
  }

  return {
    /** Gives each mesocycle its own session, if this one now has days in several: an edit is meant for only one of them. */
    async separate(sessionId: string): Promise<void> {
      if (needSeparateSessions(placesOfSession(sessionId).filter(({ team }) => team.trim()))) await fileDays()
    },

    /**
     * `clean` is what was last loaded or saved, `copyOf` the session whose place a copy takes. Returns the session with the
     * place that it is linked to afterwards, and as `unplaced` the error that kept its day from being written.
     */
    async put(
      session: SessionEditorState,
      { clean, copyOf, wasPlaced }: { clean?: SessionEditorState; copyOf?: string; wasPlaced: boolean },
    ): Promise<{ placed: SessionEditorState; unplaced?: unknown }> {
      if (copyOf) formerOwners.set(session.pid, copyOf)
      const newPlace = `p${session.next}`
      // A copy that gets another day gives the first one back to the session that it was made from.
      const former = clean && isOtherDay(clean, session) ? formerOwners.get(session.pid) : undefined
      const leavesDay = former && getSessionStore().saved.some(({ id }) => id === former)
      const placed = leavesDay ? { ...session, pid: session.date && newPlace } : session
      try {
        if (leavesDay) await setSessionOfPlace(store, tree, session.pid, former)
        const pid = await placeOrReplace(placed, newPlace)
        if (wasPlaced && placed.date) await fileDays()
        return { placed: { ...placed, pid } }
      } catch (unplaced) {
        // So the next save writes the same calendar place, and no second one.
        return { placed: { ...placed, pid: placed.pid || newPlace }, unplaced }
      }
    },
  }
}

export function isOtherDay(before: SessionEditorState, { pid, date, team }: SessionEditorState): boolean {
  return (!pid || before.pid === pid) && (before.date !== date || before.team !== team)
}

/**
 * Writes the header into the session's place on the calendar, unless it is there already, or into a new place with the id
 * `newPlace`. Returns the place's id. `old` is another session's place that this one replaces.
 */
async function placeSession(
  host: EditorHost,
  session: SessionEditorState,
  newPlace: string,
  old?: string,
): Promise<string> {
  const { store, tree, opening } = host
  const { cur: tid } = session
  const { pid, date, team, sj, ...others } = headerOf(session)
  const linked = getSessionStore().places.find(place => place.id === pid)
  const isThatDay = (place: CalendarPlace) =>
    place.date === date && place.team === team.trim() && (!sj || textOf(place.sj) === sj)
  const twin = linked ? undefined : placesOfSession(tid).find(isThatDay)
  if (twin) {
    // The session has that day already, from another device or among its other days: there must not be two places.
    const header = { ...headerOfPlace(twin), ...withoutEmpty(others) }
    return placeSession(host, { ...session, ...header }, newPlace, old)
  }
  if (!old && linked?.tid === tid && sameJson({ ...session, ...headerOfPlace(linked) }, session)) return pid
  const before = linked ?? { extra: flagOf(opening.spot?.x) }
  // A linked place that couldn't be read keeps its id: there must not be two places.
  const id = pid || newPlace
  const place = { ...before, ...others, id, tid, date, team: team.trim(), sj: maybeNumberOf(sj) }
  await savePlace(store, tree, place, { old, isAsked: true })
  return id
}
