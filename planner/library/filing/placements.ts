import { groupBy } from '../../core/base/group-by.ts'
import { sameName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore, moveItemsToFolder } from '../../core/folders/folder-store.ts'
import { findFolder } from '../../core/folders/folder-tree.ts'
import { type CalendarPlace, getSessionStore, savePlace } from '../../core/sessions/session-store.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import {
  chainOfFolder,
  folderOfSession,
  readLatestSeasons,
  teamChainNames,
  teamFolderDateRange,
} from './chains.ts'
import { ensureTeamFolders } from './ensure-folders.ts'
import { copySessionToFolder } from './session-copies.ts'

/**
 * Moves or copies sessions of the automatic folders until each day of a team has its session in the folder for its date. If
 * a condition is given, sessions whose days don't meet it stay as they are.
 */
export async function reconcileTeamPlacements(
  store: CloudStore,
  tree: string,
  shouldFile: (days: readonly CalendarPlace[]) => boolean = () => true,
): Promise<void> {
  if (!(await readLatestSeasons(store, tree))) return
  const folderOfPlace = folderLookup(store, tree)
  const moves = new Map<string, string>()
  const copies: Map<CalendarPlace, string>[] = []

  for (const [sessionId, teamPlaces] of teamPlacesBySession()) {
    const folderId = folderOfSession(sessionId)
    const chain = chainOfFolder(folderId)
    if (!chain || !findFolder(getFolderStore(), 'tr', folderId)?.auto) continue
    const places = teamPlaces.filter(place => sameName(place.team, chain.team))
    if (!shouldFile(places)) continue
    const misfiled = new Map<CalendarPlace, string>()
    const [first = '', last = ''] = teamFolderDateRange(chain) ?? []
    for (const place of places) {
      const { team, date } = place
      // A restored backup may have folders of seasons that neither the team nor the archive knows. Sessions stay in them.
      if (first <= date && date <= last && !teamChainNames(team, date).s) continue
      const wanted = await folderOfPlace(place)
      if (wanted !== folderId) misfiled.set(place, wanted)
    }

    // If none of a session's days belongs in its folder, the session itself moves to the folder for the first of them.
    const [destination] = misfiled.values()
    if (destination && misfiled.size === places.length) {
      moves.set(sessionId, destination)
      for (const [place, wanted] of misfiled) if (wanted === destination) misfiled.delete(place)
    }
    copies.push(misfiled)
  }
  await fileSessions(store, tree, moves)
  for (const misfiled of copies) await handDaysToCopies(store, tree, misfiled)
}

/**
 * Files each session in its folder, with one write for each folder, not for each session: every write contains all folders,
 * and there may be years of sessions.
 */
export async function fileSessions(
  store: CloudStore,
  tree: string,
  folders: ReadonlyMap<string, string>,
): Promise<void> {
  for (const [folderId, sessionIds] of groupBy(folders.keys(), id => folders.get(id)!))
    await moveItemsToFolder(store, tree, 'tr', sessionIds, folderId)
}

/** The visible teams' days on the calendar, by session. Days of sessions in the trash are left out. */
export function teamPlacesBySession(): Map<string, CalendarPlace[]> {
  const { saved, places } = getSessionStore()
  const live = new Set(saved.map(session => session.id))
  const isOnTeamDay = ({ tid, team }: CalendarPlace) => live.has(tid) && findTeamByName(visibleTeams(), team)
  return groupBy(places.filter(isOnTeamDay), place => place.tid)
}

/** Whether a session's days belong in different folders, so that each folder needs a session of its own. */
export function needSeparateSessions(days: readonly CalendarPlace[]): boolean {
  return new Set(days.map(chainKey)).size > 1
}

const chainKey = ({ team, date }: CalendarPlace) => JSON.stringify([team, teamChainNames(team, date)])

/** Makes a function that finds the folder for a calendar day. Thousands of days share a few dozen, so it remembers them. */
function folderLookup(store: CloudStore, tree: string) {
  const found = new Map<string, string>()
  return async (place: CalendarPlace) => {
    const key = chainKey(place)
    if (!found.has(key)) found.set(key, await ensureTeamFolders(store, tree, place.team, place.date))
    return found.get(key)!
  }
}

/**
 * Copies a session into each of these folders, and puts the copy on the calendar days that belong there. An older copy in
 * the same folder isn't used: changes made for its own days must not reach these.
 */
export async function handDaysToCopies(
  store: CloudStore,
  tree: string,
  folders: ReadonlyMap<CalendarPlace, string>,
): Promise<void> {
  for (const [folderId, places] of groupBy(folders.keys(), place => folders.get(place)!)) {
    const copy = await copySessionToFolder(store, tree, places[0].tid, folderId)
    for (const { id } of places) await setSessionOfPlace(store, tree, id, copy)
  }
}

/** Gives a calendar place the session `tid`. Takes the place as it is now: it may have been moved or removed meanwhile. */
export async function setSessionOfPlace(
  store: CloudStore,
  tree: string,
  placeId: string,
  tid: string,
): Promise<void> {
  const place = getSessionStore().places.find(({ id }) => id === placeId)
  if (place) await savePlace(store, tree, { ...place, tid })
}
