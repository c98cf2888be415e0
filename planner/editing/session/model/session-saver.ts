import { sameJson } from '../../../core/base/same-json.ts'
import { moveItemsToFolder } from '../../../core/folders/folder-store.ts'
import { placesOfSession } from '../../../core/sessions/session-store.ts'
import { visibleTeams } from '../../../core/teams/team-store.ts'
import { typedTeam } from '../../../core/time/seasons.ts'
import { chainOfFolder, folderOfSession, hasTeamPlacement } from '../../../library/filing/chains.ts'
import { copySessionToFolder } from '../../../library/filing/session-copies.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { mergedSession } from './merged-session.ts'
import { initialSessionState, type OpenedSession } from './open-session.ts'
import {
  createSessionDays,
  hasLostDay,
  isOtherDay,
  sessionOfDay,
  withCurrentHeader,
  withCurrentPlace,
} from './session-day.ts'
import { chooseFolder, fileExercises, filingTeam, folderPathText, type MoveOrCopy } from './session-filing.ts'
import { defaultSessionName, uniqueSessionTitle } from './session-names.ts'
import { emptySession, headerOf, noOwnSlot, type SessionEditorState } from './session-state.ts'
import { assertStorable, linkNewExercises, readStoredSession, writeSavedSession } from './write-session.ts'

interface SaveOptions {
  /** What was last loaded or saved. */
  readonly clean: SessionEditorState | undefined
  /** Makes a new session, with exercises of its own. */
  readonly asCopy: boolean
  /** The folder of a session that was never saved. */
  readonly targetFolder: string
  /** Asks whether the session is to move into its team's folder, whose path is given, or to get a copy there. */
  askMoveOrCopy(path: string): Promise<MoveOrCopy>
}

export interface SaveResult {
  /** The session with which the editor goes on. It has its day even if that could not be written. */
  readonly saved: SessionEditorState
  /** What is stored of it: without its day when that could not be written. */
  readonly stored: SessionEditorState
  /** The error that kept the session's day from being written. */
  readonly unplaced?: unknown
  /** The path of the folder in which a copy was made. */
  readonly copiedTo?: string
}

export type SessionSaver = ReturnType<typeof createSessionSaver>

/** Returns the function that saves an editor's session: first the `opened` one, later perhaps a copy of it. */
export function createSessionSaver(host: EditorHost, { seen: opened }: Pick<OpenedSession, 'seen'>) {
  const { store, tree } = host
  const days = createSessionDays(host)
  /** Each session as this editor first read it, or last wrote it. */
  const seenById = new Map(opened && [[opened.cur || opened.next, opened]])

  /** Prepares what is to be stored as the session `id`: its latest stored version with the editor's changes. */
  async function prepare(edited: SessionEditorState, { asCopy, clean, targetFolder }: SaveOptions) {
    // A copy takes the day only if the editor works on a day of the calendar, or another day was chosen.
    const takesDay = !asCopy || edited.onDay || (clean && isOtherDay(clean, edited))
    const made = takesDay ? edited : { ...edited, ...noOwnSlot, date: '', pid: '' }
    const isNew = asCopy || !made.cur || hasLostDay(made)
    if (!isNew) await days.separate(sessionOfDay(made))
    const original = sessionOfDay(made)
    const id = isNew ? made.next : original

    const seenId = isNew ? id : made.cur
    const lastSeen = clean?.cur === seenId ? clean : seenById.get(seenId)
    // Without this, a day that an interrupted first save didn't write would look as if another device had removed it.
    const seen = isNew && lastSeen && !placesOfSession(id).length ? { ...lastSeen, date: '' } : lastSeen
    const found = seen && (await readStoredSession(host, { ...seen, cur: id }))
    // A new session whose summary can't be read counts as not stored: the server may only be too slow to say so.
    const stored = isNew && !found?.summary ? undefined : found
    const merged = stored ? mergedSession(stored.state, seen!, made) : made
    const prepared = {
      ...cleanedForSave(merged, asCopy, targetFolder),
      title: uniqueSessionTitle(merged, id),
    }
    assertStorable(prepared.blocks)
    return { id, isNew, original, prepared, stored, former: stored?.state.blocks ?? seen?.blocks ?? [] }
  }

  /** Returns nothing when the coach cancels; throws when the session could not be written. */
  return async function save(
    edited: SessionEditorState,
    options: SaveOptions,
  ): Promise<SaveResult | undefined> {
    const { asCopy, clean } = options
    const { id, isNew, original, prepared, stored, former } = await prepare(edited, options)

    const folder = edited.cur ? folderOfSession(edited.cur) : options.targetFolder
    const wasPlaced = hasTeamPlacement(original)
    // Unless this editor changed its header, the session stays in its folder: another device may have moved it there.
    const isFiled = !isNew && !!clean && sameJson(headerOf(clean), headerOf(edited))
    // For a new session, a chosen folder counts more than the team that was filled in from the preferences.
    const isChosen = isNew && !!folder && sameJson(headerOf(edited), headerOf(initialSessionState(host)))
    const stays = asCopy || wasPlaced || isFiled || isChosen
    const filing = stays ? {} : await chooseFolder(host, prepared, folder, options.askMoveOrCopy)
    if (!filing) return undefined

    const ofFolder = isChosen && { team: '', ...chainOfFolder(folder) }
    const written = { ...prepared, ...ofFolder, blocks: await linkNewExercises(host, prepared.blocks, id) }
    await writeSavedSession(host, { ...written, cur: edited.cur }, id, stored, former)
    seenById.set(id, written)
    const { copyTo, moveTo = isNew && folder } = filing
    if (moveTo) await moveItemsToFolder(store, tree, 'tr', [id], moveTo)
    const cur = copyTo ? await copySessionToFolder(store, tree, id, copyTo, `${edited.next}c`) : id

    // Another device may have changed the day since the save began. This isn't looked up after a move, when the new
    // folder's season and mesocycle would be taken for such a change.
    const toPlace = stored && !moveTo ? withCurrentPlace(host, stored.state, written) : written
    const copyOf = asCopy ? original : undefined
    const { placed, unplaced } = await days.put({ ...toPlace, cur }, { clean, copyOf, wasPlaced })
    const newExercises = written.blocks.filter(block => !prepared.blocks.includes(block))
    await fileExercises(host, cur, newExercises)

    // A session with days in several mesocycles is split into one for each: the editor goes on with that of its day.
    const idOfDay = sessionOfDay(placed)
    // A copy has its own name.
    const title = idOfDay === id ? written.title : defaultSessionName(idOfDay)
    const saved = { ...placed, title, cur: idOfDay, next: emptySession().next }
    const current = placed.date || unplaced ? withCurrentHeader(host, saved) : saved
    seenById.set(idOfDay, current)
    const copiedTo = copyTo && folderPathText(copyTo)
    return { saved: unplaced ? saved : current, stored: current, unplaced, copiedTo }
  }
}

function cleanedForSave(state: SessionEditorState, asCopy: boolean, folder: string): SessionEditorState {
  const { pid, date } = state
  const hasTeam = !!state.team.trim()
  // The editor will show the team of the chosen folder. So a new day without a team goes into that team's calendar.
  const team = (!hasTeam && date && filingTeam({ team: chainOfFolder(folder)?.team ?? '' })) || state.team
  return {
    ...state,
    // Days and folders are found by the team's own spelling, so it replaces what was typed.
    team: typedTeam(visibleTeams(), team)?.n ?? team,
    // Without a day or a team, none of this is stored.
    ...(!hasTeam && !pid && !date && { ...noOwnSlot, ses: '', mes: '' }),
    ...(asCopy && { blocks: state.blocks.map(block => ({ ...block, xid: undefined })) }),
  }
}

/**
 * Returns a function that brings any version of the session up to date, such as one in the undo history or one edited
 * meanwhile: it adds what a save, here or on another device, has changed between `before` and `saved`.
 */
export function withSaveResults(before: SessionEditorState, saved: SessionEditorState) {
  return (state: SessionEditorState): SessionEditorState => {
    if (state.next !== before.next) return state
    const merged = mergedSession(saved, before, state)
    // If the save has made a copy, the other days of the original don't belong to it.
    return saved.cur !== before.cur && state.pid !== before.pid ? { ...merged, pid: '' } : merged
  }
}
