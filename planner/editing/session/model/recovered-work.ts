import { isRecord, listOf, recordOf, textOf, textsOf } from '../../../core/base/stored.ts'
import { type Block, newBlock } from '../../../core/blocks/block.ts'
import { placesOfSession } from '../../../core/sessions/session-store.ts'
import { formerBlock, formerFields } from '../../editor/former-block.ts'
import type { Versions } from '../../editor/working-copy.ts'
import { mergedSession } from './merged-session.ts'
import { headerOf, normalizeSessionState, type SessionEditorState } from './session-state.ts'

/** What a recovery snapshot keeps of a session, and how the editor goes on from it. */

/**
 * The edited state, and what it was made from. Of the saved blocks and those picked from the library, only the former values
 * of changed fields are kept.
 */
export function workToRecover({ state, clean, picked = [] }: Versions<SessionEditorState>): object {
  const own = new Map(state.blocks.map(block => [block.id, block]))
  const former = (block: Block) => {
    const made = own.get(block.id)
    return { id: block.id, ...(made && formerFields(block, made)) }
  }
  const work = { ...state, picked: picked.map(former) }
  if (clean?.cur !== state.cur) return work
  const order = state.blocks.map(({ id }) => id)
  return { ...work, sinceSave: { saved: { ...clean, blocks: clean.blocks.map(former) }, order } }
}

/** The work as an edited state of the session `cur`, or of a new one if that is empty. */
function recoveredSession(work: object, cur: string): SessionEditorState {
  const state = normalizeSessionState(work, cur)
  // Work on a session that was deleted loses that session's calendar place. Work on a new one keeps its place, even if that
  // hasn't been written yet.
  if (!cur) return textOf(recordOf(work).cur) ? { ...state, pid: '' } : state
  const own = placesOfSession(cur).find(({ date, team }) => date === state.date && team === state.team)
  return { ...state, pid: state.pid || own?.id || '' }
}

/**
 * The work as an edited state of the session `cur`, or of a new one, and the state that it was made from. Snapshots of
 * earlier versions of the app lack the latter: the `stored` session stands in for it.
 */
export function recoveredVersions(
  work: object,
  cur: string,
  stored?: SessionEditorState,
): Versions<SessionEditorState> {
  const state = recoveredSession(work, cur)
  const { saved, order } = recordOf(recordOf(work).sinceSave)
  const header = isRecord(saved) ? normalizeSessionState(saved, cur) : stored
  const picked = listOf(recordOf(work).picked).flatMap(block => {
    const made = state.blocks.find(({ id }) => id === recordOf(block).id)
    return made ? [formerBlock(made, recordOf(block))] : []
  })
  if (!cur || !header) return { state, clean: undefined, picked }
  const ids = order ? textsOf(order) : state.blocks.map(({ id }) => id)
  const blocksById = new Map([...(stored?.blocks ?? []), ...state.blocks].map(block => [block.id, block]))
  const seen = listOf(recordOf(saved).blocks).flatMap(block => {
    const former = recordOf(block)
    const id = textOf(former.id)
    const made = blocksById.get(id)
    // The coach had deleted this block: to know that, only its id is needed.
    if (!ids.includes(id)) return [{ ...newBlock('principal'), id }]
    return made ? [formerBlock(made, former)] : []
  })
  return {
    state: { ...state, blocks: ids.flatMap(id => blocksById.get(id) ?? []) },
    clean: { ...header, blocks: seen, next: state.next },
    picked,
  }
}

/**
 * Merges the work into the session as it is stored now, since another device may have saved it. The work keeps the day that
 * it was written for.
 */
export function mergeRecoveredWork(work: object, stored: SessionEditorState) {
  const { state, clean: seen = stored, picked } = recoveredVersions(work, stored.cur, stored)
  const clean = { ...stored, ...headerOf(seen), onDay: seen.onDay, next: state.next }
  return { state: mergedSession(clean, seen, state), clean, picked }
}
