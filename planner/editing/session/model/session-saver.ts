import { getFolderStore, moveItemsToFolder } from '../../../core/folders/folder-store.ts'
import { folderOfItem } from '../../../core/folders/folder-tree.ts'
import { navMemory } from '../../../core/profile/editor-handover.ts'
import { deletePlace, patchSession, placesOfSession } from '../../../core/sessions/session-store.ts'
import { hasTeamPlacement } from '../../../library/filing/chains.ts'
import { mirrorExerciseFolders } from '../../../library/filing/ensure-folders.ts'
import { reconcileTeamPlacements } from '../../../library/filing/placements.ts'
import { copySessionToFolder } from '../../../library/filing/session-copies.ts'
import { queueForTree } from '../../../shell/frame/follow-teams.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import type { OpenedSession } from './open-session.ts'
import type { SaveIdsBook } from './save-ids.ts'
import { folderPathText, movesUnasked, placeSession, wantedTeamFolder } from './session-filing.ts'
import { defaultSessionName, uniqueSessionTitle } from './session-names.ts'
import { noSlot, type SessionEditorState, textFields } from './session-state.ts'
import { assertStorable, type KnownBlocks, linkNewExercises, writeSavedSession } from './write-session.ts'

/** What becomes of a session whose team has its folder elsewhere; nothing cancels the save. */
export type MoveOrCopy = 'move' | 'copy' | undefined

interface SaveOptions {
  /** As a new session, with exercises of its own. */
  readonly asCopy: boolean
  /** The folder of a session that was never saved. */
  readonly targetFolder: string
  /** Gets the path of the team's folder. */
  askMoveOrCopy(path: string): Promise<MoveOrCopy>
}

interface SaveResult {
  /** What was written, as the editor goes on with it. */
  readonly saved: SessionEditorState
  /** The path of the folder in which a copy was made. */
  readonly copiedTo?: string
}

export type SessionSaver = ReturnType<typeof createSessionSaver>

/** Saves the sessions of one editor, which begins with the one that was opened. */
export function createSessionSaver(
  host: EditorHost,
  { state, known }: Pick<OpenedSession, 'state' | 'known'>,
  saveIds: SaveIdsBook,
) {
  const { store, tree } = host
  const firstId = state.cur || saveIds.of(state).get('session')!
  const knownBlocks = new Map<string, KnownBlocks>([
    [firstId, new Map(known.map(block => [block.id, block]))],
  ])

  /** Returns nothing when the coach cancels; throws when the session could not be written. */
  return async function save(
    state: SessionEditorState,
    options: SaveOptions,
  ): Promise<SaveResult | undefined> {
    const { asCopy, targetFolder } = options
    const overwrites = !!state.cur && !asCopy
    const ids = saveIds.of(state, asCopy)
    const id = overwrites ? state.cur : ids.get('session')!
    const isPlaced = overwrites && hasTeamPlacement(id)
    const folder = state.cur ? folderOfItem(getFolderStore(), 'tr', state.cur) : targetFolder
    const cleaned = { ...cleanedForSave(state, asCopy), title: uniqueSessionTitle(state, id) }
    assertStorable(cleaned.blocks)

    const wanted = isPlaced || asCopy ? '' : await wantedTeamFolder(host, cleaned, folder)
    const asks = wanted && !movesUnasked(folder, cleaned.team)
    const choice = asks ? await options.askMoveOrCopy(folderPathText(wanted)) : 'move'
    if (!choice) return undefined

    const linked = { ...cleaned, blocks: await linkNewExercises(host, cleaned.blocks, id, ids) }
    const known: KnownBlocks = knownBlocks.get(id) ?? new Map()
    knownBlocks.set(id, known)
    await writeSavedSession(host, linked, id, known)

    if (!overwrites && folder) await moveItemsToFolder(store, tree, 'tr', [id], folder).catch(ignore)
    if (asCopy && navMemory.from === 'favs') await patchSession(store, tree, id, { fav: true }).catch(ignore)
    if (wanted && choice === 'move') await moveItemsToFolder(store, tree, 'tr', [id], wanted)
    const cur = choice === 'copy' ? await copySessionToFolder(store, tree, id, wanted, ids.get('copy')) : id
    knownBlocks.set(cur, new Map(known))

    const pid = await putOnCalendar({ ...linked, cur }, ids.get('place')!, isPlaced)
    const made = linked.blocks.flatMap(({ xid }, at) => (xid && !cleaned.blocks[at]!.xid ? [xid] : []))
    await fileExercises(cur, made)
    saveIds.close(state, asCopy)
    const saved = { ...linked, cur, pid }
    if (choice === 'move') return { saved }
    // The copy was named after its team.
    return { saved: { ...saved, title: defaultSessionName(cur) }, copiedTo: folderPathText(wanted) }
  }

  /** Returns the place that the session is linked to afterwards. */
  async function putOnCalendar(
    state: SessionEditorState,
    newPlace: string,
    wasPlaced: boolean,
  ): Promise<string> {
    if (!state.date) {
      // Its link stays: a date that is chosen later, or comes back by an undo, fills the same place.
      const isThere = placesOfSession(state.cur).some(place => place.id === state.pid)
      if (isThere) await deletePlace(store, tree, state.pid).catch(ignore)
      return state.pid
    }
    if (!state.team.trim() && !state.pid) return state.pid
    const pid = await placeSession(host, state, state.cur, newPlace).catch(() => state.pid)
    if (wasPlaced) await queueForTree(store, tree, () => reconcileTeamPlacements(store, tree)).catch(ignore)
    return pid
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

/** The session is safe by then, whatever fails. */
function ignore() {}

/** A date is kept only where a calendar place can hold it. */
function cleanedForSave(state: SessionEditorState, asCopy: boolean): SessionEditorState {
  const noDay = { ...noSlot, date: '' }
  return {
    ...state,
    ...(!state.pid && !state.team.trim() && { ...noDay, ses: '', mes: '' }),
    ...(!state.pid && asCopy && noDay),
    ...(asCopy && { blocks: state.blocks.map(block => ({ ...block, xid: undefined })) }),
  }
}

/**
 * Lays what a save has made of `before` over any version of the same session, an earlier one in the undo history or
 * one edited while the save ran: its id, its links, and the texts that the version shares with `before`.
 */
export function withSaveResults(before: SessionEditorState, saved: SessionEditorState) {
  const relinked = saved.blocks.filter((block, index) => block.xid !== before.blocks[index]?.xid)
  const links = new Map(relinked.map(block => [block.id, block.xid]))

  return (state: SessionEditorState): SessionEditorState => {
    if (state.sitting !== before.sitting) return state
    const untouched = textFields.filter(field => state[field] === before[field])
    // The other days of a session are not its copy's.
    const otherPlace = saved.cur === before.cur ? state.pid : ''
    return {
      ...state,
      ...Object.fromEntries(untouched.map(field => [field, saved[field]])),
      cur: saved.cur,
      pid: state.pid === before.pid ? saved.pid : otherPlace,
      blocks: state.blocks.map(block =>
        links.has(block.id) ? { ...block, xid: links.get(block.id) } : block,
      ),
    }
  }
}
