import { sameJson } from '../../../core/base/same-json.ts'
import { getFolderStore, moveItemsToFolder } from '../../../core/folders/folder-store.ts'
import { folderOfItem } from '../../../core/folders/folder-tree.ts'
import { navMemory } from '../../../core/profile/editor-handover.ts'
import {
  deletePlace,
  getSessionStore,
  patchSession,
  placesOfSession,
} from '../../../core/sessions/session-store.ts'
import { visibleTeams } from '../../../core/teams/team-store.ts'
import { findTeamByName } from '../../../core/time/seasons.ts'
import { hasTeamPlacement, teamChainNames } from '../../../library/filing/chains.ts'
import { mirrorExerciseFolders } from '../../../library/filing/ensure-folders.ts'
import { reconcileTeamPlacements, repoint } from '../../../library/filing/placements.ts'
import { copySessionToFolder } from '../../../library/filing/session-copies.ts'
import { queueForTree } from '../../../shell/frame/follow-teams.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { mergedSession } from './merged-session.ts'
import type { OpenedSession } from './open-session.ts'
import {
  folderPathText,
  hasLostDay,
  headerByNow,
  movesUnasked,
  placeSession,
  sessionOfDay,
  wantedTeamFolder,
  withPlaceByNow,
} from './session-filing.ts'
import { defaultSessionName, uniqueSessionTitle } from './session-names.ts'
import { emptySession, headerOf, noSlot, type SessionEditorState } from './session-state.ts'
import { assertStorable, linkNewExercises, readStoredSession, writeSavedSession } from './write-session.ts'

/** What becomes of a session whose team has its folder elsewhere; nothing cancels the save. */
export type MoveOrCopy = 'move' | 'copy' | undefined

interface SaveOptions {
  /** What was last loaded or saved. */
  readonly clean: SessionEditorState | undefined
  /** As a new session, with exercises of its own. */
  readonly asCopy: boolean
  /** The folder of a session that was never saved. */
  readonly targetFolder: string
  /** Gets the path of the team's folder. */
  askMoveOrCopy(path: string): Promise<MoveOrCopy>
}

export interface SaveResult {
  /** What was to be saved, as the editor goes on with it. */
  readonly saved: SessionEditorState
  /** What is stored of it: without its day when that could not be written. */
  readonly stored: SessionEditorState
  /** Why the calendar doesn't have it as it is here. */
  readonly unplaced?: unknown
  /** The path of the folder in which a copy was made. */
  readonly copiedTo?: string
}

export type SessionSaver = ReturnType<typeof createSessionSaver>

/** Saves the sessions of one editor, which begins with the one that was opened. */
export function createSessionSaver(host: EditorHost, { seen }: Pick<OpenedSession, 'seen'>) {
  const { store, tree } = host
  /** What may be stored of each session, as this editor has first read it or last written it. */
  const known = new Map(seen && [[seen.cur || seen.next, seen]])
  const seenOf = (id: string, clean: SessionEditorState | undefined) =>
    clean?.cur === id ? clean : known.get(id)

  /** The sessions whose days copies have taken over that were made here, by the places. */
  const formerOwners = new Map<string, string>()

  /** Returns nothing when the coach cancels; throws when the session could not be written. */
  return async function save(
    edited: SessionEditorState,
    options: SaveOptions,
  ): Promise<SaveResult | undefined> {
    const { asCopy, targetFolder, clean } = options
    // Only who works on a day means to give it the copy, or has chosen another one.
    const takesDay = edited.onDay || (clean && isOtherDay(clean, edited))
    const state = asCopy && !takesDay ? { ...edited, pid: '' } : edited
    const overwrites = !!state.cur && !asCopy && !hasLostDay(state)
    // A mesocycle that was moved may have come between its days: what is written for one is not for the other.
    if (overwrites && chainsOf(sessionOfDay(state)).size > 1) await fileDays()
    const original = sessionOfDay(state)
    const id = overwrites ? original : state.next
    const before = seenOf(overwrites ? state.cur : id, clean)
    const stored = before && (await readStoredSession(host, { ...before, cur: id }))
    const merged = stored ? mergedSession(stored.state, before!, state) : state
    const isPlaced = hasTeamPlacement(original)
    const folder = state.cur ? folderOfItem(getFolderStore(), 'tr', state.cur) : targetFolder
    const cleaned = { ...cleanedForSave(merged, asCopy), title: uniqueSessionTitle(merged, id) }
    assertStorable(cleaned.blocks)

    // Without a change of the header it stays where it lies by now: another device may have moved it.
    const isFiled = overwrites && !!clean && sameJson(headerOf(clean), headerOf(state))
    const wanted = isPlaced || asCopy || isFiled ? '' : await wantedTeamFolder(host, cleaned, folder)
    const asks = wanted && !movesUnasked(folder, cleaned.team)
    const choice = asks ? await options.askMoveOrCopy(folderPathText(wanted)) : 'move'
    if (!choice) return undefined

    const linked = { ...cleaned, blocks: await linkNewExercises(host, cleaned.blocks, id) }
    const mayBeThere = [...(stored?.state.blocks ?? []), ...(before?.blocks ?? [])]
    // One that nobody has found is as new as it was here: nothing more is read of it.
    const { cur: found } = stored?.summary ? linked : state
    await writeSavedSession(host, { ...linked, cur: found }, id, stored, mayBeThere)
    known.set(id, linked)

    if (!overwrites && folder) await moveItemsToFolder(store, tree, 'tr', [id], folder)
    if (asCopy && navMemory.from === 'favs') await patchSession(store, tree, id, { fav: true }).catch(ignore)
    if (wanted && choice === 'move') await moveItemsToFolder(store, tree, 'tr', [id], wanted)
    const cur = choice === 'copy' ? await copySessionToFolder(store, tree, id, wanted, `${state.next}c`) : id

    // Another device may have changed the day since the save began.
    const there = stored ? withPlaceByNow(host, stored.state, linked) : linked
    if (asCopy) formerOwners.set(there.pid, original)
    const { placed, unplaced } = await putOnCalendar({ ...there, cur }, clean, isPlaced)
    const made = linked.blocks.flatMap(({ xid }, at) => (xid && !cleaned.blocks[at]!.xid ? [xid] : []))
    await fileExercises(cur, made)
    // Where the session has days in several mesocycles, each gets its own: the editor goes on with that of its day.
    const own = sessionOfDay(placed)
    // The copy was named after its team.
    const title = choice === 'copy' || own !== cur ? defaultSessionName(own) : linked.title
    const written = { ...placed, title, cur: own, next: emptySession().next }
    const byNow = placed.date || unplaced ? headerByNow(host, written) : written
    known.set(own, byNow)
    const copiedTo = choice === 'copy' && { copiedTo: folderPathText(wanted) }
    return { saved: unplaced ? written : byNow, stored: byNow, unplaced, ...copiedTo }
  }

  /** Answers the session with the place that it is linked to afterwards, and why the calendar can't be written. */
  async function putOnCalendar(
    session: SessionEditorState,
    clean: SessionEditorState | undefined,
    wasPlaced: boolean,
  ): Promise<{ placed: SessionEditorState; unplaced?: unknown }> {
    const newPlace = `p${session.next}`
    // A copy that gets another day leaves the one that it was made on to the session that had it.
    const former = clean && isOtherDay(clean, session) ? formerOwners.get(session.pid) : undefined
    const leavesDay = former && getSessionStore().saved.some(({ id }) => id === former)
    const placed = leavesDay ? { ...session, pid: session.date && newPlace } : session
    try {
      if (leavesDay) await repoint(store, tree, session.pid, former)
      const pid = await placeOrTakeOff(placed, newPlace)
      if (wasPlaced && placed.date) await fileDays()
      return { placed: { ...placed, pid } }
    } catch (unplaced) {
      // The next try is to fill the same place.
      return { placed: { ...placed, pid: placed.pid || newPlace }, unplaced }
    }
  }

  function fileDays(): Promise<void> {
    return queueForTree(store, tree, () => reconcileTeamPlacements(store, tree)).catch(ignore)
  }

  async function placeOrTakeOff(session: SessionEditorState, newPlace: string): Promise<string> {
    const { cur, pid, date, team } = session
    if (date) return team.trim() || pid ? placeSession(host, session, newPlace) : pid
    const places = placesOfSession(cur)
    if (places.some(({ id }) => id === pid)) await deletePlace(store, tree, pid)
    // Without a link it takes the next day that any device gives it. One without a team has no day but by its link, and
    // its other days are not for this one to take.
    return team.trim() && !placesOfSession(cur).length ? '' : pid
  }

  /** New exercises go into folders named like their session's. */
  async function fileExercises(sessionId: string, exerciseIds: string[]): Promise<void> {
    const folder = folderOfItem(getFolderStore(), 'tr', sessionId)
    if (!folder || !exerciseIds.length) return
    await queueForTree(store, tree, async () => {
      await mirrorExerciseFolders(store, tree, folder, exerciseIds)
    }).catch(ignore)
  }
}

/** Where its days belong among the folders of their teams. */
function chainsOf(sessionId: string): Set<string> {
  const days = placesOfSession(sessionId).filter(({ team }) => team.trim())
  return new Set(days.map(({ team, date }) => JSON.stringify([team, teamChainNames(team, date)])))
}

function isOtherDay(before: SessionEditorState, { pid, date, team }: SessionEditorState): boolean {
  return before.pid === pid && (before.date !== date || before.team !== team)
}

/** The session is safe by then, whatever fails. */
function ignore() {}

/** A date is kept only where a calendar place can hold it. */
function cleanedForSave(state: SessionEditorState, asCopy: boolean): SessionEditorState {
  const noDay = { ...noSlot, date: '' }
  return {
    ...state,
    // Days and folders are found by the team's own spelling.
    team: findTeamByName(visibleTeams(), state.team)?.n ?? state.team,
    ...(!state.pid && !state.team.trim() && { ...noDay, ses: '', mes: '' }),
    ...(!state.pid && asCopy && noDay),
    ...(asCopy && { blocks: state.blocks.map(block => ({ ...block, xid: undefined })) }),
  }
}

/**
 * Lays what a save has made of `before` over any version of the same session, an earlier one in the undo history or one
 * edited while the save ran.
 */
export function withSaveResults(before: SessionEditorState, saved: SessionEditorState) {
  return (state: SessionEditorState): SessionEditorState => {
    if (state.next !== before.next) return state
    const merged = mergedSession(saved, before, state)
    // The other days of a session are not its copy's.
    return saved.cur !== before.cur && state.pid !== before.pid ? { ...merged, pid: '' } : merged
  }
}
