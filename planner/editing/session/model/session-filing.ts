import { foldText } from '../../../../common/text.ts'
import { getCalendarStore } from '../../../core/agenda/calendar-store.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { filled, flagOf, maybeNumberOf, textOf } from '../../../core/base/stored.ts'
import { getFolderStore } from '../../../core/folders/folder-store.ts'
import { folderAncestry, folderOfItem } from '../../../core/folders/folder-tree.ts'
import {
  type CalendarPlace,
  getSessionStore,
  placesOfSession,
  savePlace,
} from '../../../core/sessions/session-store.ts'
import { todayIso } from '../../../core/time/dates.ts'
import { folderMatchesTeam, sameTeamFolder, teamOfFolder } from '../../../library/filing/chains.ts'
import { ensureSeasonFolders, ensureTeamFolders } from '../../../library/filing/ensure-folders.ts'
import { originById } from '../../../library/filing/session-copies.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { mergedSession } from './merged-session.ts'
import { headerOfPlace, noSlot, type SessionEditorState, type SessionHeader } from './session-state.ts'

/** Where a saved session goes: among the folders of its team, and on the calendar. */

/** The automatic folder that the header asks for, made if need be; empty when the session lies there already. */
export async function wantedTeamFolder(
  { store, tree }: EditorHost,
  { team, date, ses, mes }: SessionHeader,
  folder: string,
): Promise<string> {
  if (!team.trim() || (!date && folderMatchesTeam(folder, team, ses, mes))) return ''
  const wanted = date
    ? await ensureTeamFolders(store, tree, team, date)
    : await ensureSeasonFolders(store, tree, team, ses, mes)
  return sameTeamFolder(folder, wanted) ? '' : wanted
}

/** A session that is loose, or among its own team's folders, moves without a question. */
export function movesUnasked(folder: string, team: string): boolean {
  return !folder || foldText(teamOfFolder(folder)?.team ?? '') === foldText(team.trim())
}

/** "Juvenil A › 2025-26" */
export function folderPathText(folder: string): string {
  return folderAncestry(getFolderStore(), 'tr', folder)
    .map(({ name }) => name)
    .join(' › ')
}

/** The session that an editor saves: a day's own, whichever that is by now, or a session as the upkeep of folders has parted it. */
export function sessionOfDay({ cur, pid, onDay }: SessionEditorState): string {
  const holder = getSessionStore().places.find(place => place.id === pid)?.tid
  return holder && (onDay || originById(holder) === originById(cur)) ? holder : cur
}

/** The day was taken from the session, which has others: what is written without a day is not for those. */
export function hasLostDay({ cur, pid, date, onDay }: SessionEditorState): boolean {
  const isGone = !!pid && !date && !getSessionStore().places.some(place => place.id === pid)
  return onDay && isGone && placesOfSession(cur).length > 0
}

/** The session with the header that its place has by now. One from a list goes over to another day when it has lost that. */
export function headerByNow({ tree }: EditorHost, seen: SessionEditorState): SessionEditorState {
  const { tree: shown, loaded, places } = getSessionStore()
  if (!loaded || shown !== tree) return seen
  const noDay = { ...seen, ...noSlot, date: '', ses: '', mes: '', pid: '' }
  const linked = places.find(({ id }) => id === seen.pid)
  // Another device has saved the session as a copy, which takes the day along.
  if (linked && seen.cur && linked.tid !== sessionOfDay(seen)) return noDay
  // One that was taken off its day here stays without.
  if (!linked && seen.pid && !seen.date) return seen
  const place = linked ?? (seen.onDay && seen.pid ? undefined : nearestPlace(seen.cur))
  // Without a day it is its folder's team that has it, whoever has moved it there.
  if (!place)
    return seen.pid
      ? { ...noDay, pid: placesOfSession(seen.cur).length ? seen.pid : '' }
      : { ...seen, ...teamOfFolder(folderOfItem(getFolderStore(), 'tr', seen.cur)) }
  return { ...seen, ...headerOfPlace(place) }
}

/** The next day on which a session takes place, else the last on which it did. */
export function nearestPlace(sessionId: string): CalendarPlace | undefined {
  const dated = placesOfSession(sessionId)
    .filter(place => place.date)
    .sort((one, other) => one.date.localeCompare(other.date))
  return dated.find(place => place.date >= todayIso()) ?? dated.at(-1)
}

/** What was made of the header that was `seen`, done to what its place has become since. */
export function withPlaceByNow(
  host: EditorHost,
  seen: SessionEditorState,
  made: SessionEditorState,
): SessionEditorState {
  const { blocks } = made
  return mergedSession(headerByNow(host, { ...seen, blocks }), { ...seen, blocks }, made)
}

/**
 * Writes the header into its place on the calendar, or into a new one of the given id, as far as it isn't there. Returns
 * the place's id.
 */
export async function placeSession(
  host: EditorHost,
  session: SessionEditorState,
  newPlace: string,
): Promise<string> {
  const { store, tree } = host
  const { cur: tid, pid, date, team, ses, mes, sj, ts, te, fc } = session
  const linked = getSessionStore().places.find(place => place.id === pid)
  const isThatDay = (place: CalendarPlace) =>
    place.date === date && place.team === team.trim() && (!sj || textOf(place.sj) === sj)
  const twin = linked ? undefined : placesOfSession(tid).find(isThatDay)
  if (twin) {
    // Another device has put it there, or it is one of its other days: there must not be two.
    const header = { ...headerOfPlace(twin), ...filled({ ses, mes, ts, te, fc }) }
    return placeSession(host, { ...session, ...header }, newPlace)
  }
  if (linked?.tid === tid && sameJson({ ...session, ...headerOfPlace(linked) }, session)) return pid
  const extra = linked ? linked.extra : flagOf(getCalendarStore().newx)
  // A place that is linked but couldn't be read keeps its id: there must not be two.
  const id = pid || newPlace
  const place = { id, tid, date, team: team.trim(), ses, mes, sj: maybeNumberOf(sj) }
  await savePlace(store, tree, { ...place, ...filled({ ts, te, fc, extra }) }, true)
  return id
}
