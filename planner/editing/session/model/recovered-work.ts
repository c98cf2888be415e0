import { sameJson } from '../../../core/base/same-json.ts'
import { isRecord, recordOf, textOf, textsOf } from '../../../core/base/stored.ts'
import { type Block, sortBlocksByPart } from '../../../core/blocks/block.ts'
import { placesOfSession } from '../../../core/sessions/session-store.ts'
import { withFields } from '../../../core/trees/list-changes.ts'
import type { Versions } from '../../editor/working-copy.ts'
import { normalizeSessionState, type SessionEditorState } from './session-state.ts'

/** What a recovery snapshot keeps of a session, and how the editor goes on from it. */

/**
 * The state, with the ids of the saved blocks that it has removed or left untouched; and the same without the untouched
 * ones, whose pictures can be more than the device has room for.
 */
export function workToRecover({ state, clean }: Versions<SessionEditorState>) {
  if (clean?.cur !== state.cur) return { state }
  const own = new Map(state.blocks.map(block => [block.id, block]))
  const removed = clean.blocks.filter(block => !own.has(block.id)).map(({ id }) => id)
  const untouched = clean.blocks.filter(block => sameJson(block, own.get(block.id))).map(({ id }) => id)
  const { blocks, ...saved } = clean
  const order = state.blocks.map(({ id }) => id)
  const whole = { ...state, sinceSave: { removed, untouched, saved, order } }
  const changed = state.blocks.filter(({ id }) => !untouched.includes(id))
  return { state: whole, changes: { ...whole, blocks: changed } }
}

/** The work as the session `cur`, or as a new one. */
export function recoveredSession(work: object, cur: string): SessionEditorState {
  const state = normalizeSessionState(work, cur)
  // The place of a session that is gone is not the new one's; a new one's own place may not be written yet.
  if (!cur) return textOf(recordOf(work).cur) ? { ...state, pid: '' } : state
  const own = placesOfSession(cur).find(({ date, team }) => date === state.date && team === state.team)
  return { ...state, pid: state.pid || own?.id || '' }
}

/** Of work on a session that can't be read, the blocks that are still as they were saved. */
export function untouchedBlocks(work: object, { blocks }: SessionEditorState): Block[] {
  const untouched = textsOf(recordOf(recordOf(work).sinceSave).untouched)
  return blocks.filter(({ id }) => untouched.includes(id))
}

/** The work laid over the session as it is stored now: days may have passed, and another device may have saved it. */
export function recoveredOver(work: object, stored: SessionEditorState): SessionEditorState {
  const state = recoveredSession(work, stored.cur)
  const sinceSave = recordOf(recordOf(work).sinceSave)
  const untouched = textsOf(sinceSave.untouched)
  const seen = [...state.blocks.map(({ id }) => id), ...textsOf(sinceSave.removed)]
  const added = sinceSave.removed ? stored.blocks.filter(({ id }) => !seen.includes(id)) : []
  // Equal blocks, too, become the very ones that were loaded, so that no key compares them again.
  const blocks = state.blocks.map(own => {
    const current = stored.blocks.find(({ id }) => id === own.id)
    return current && (untouched.includes(own.id) || sameJson(current, own)) ? current : own
  })
  const saved = isRecord(sinceSave.saved) ? normalizeSessionState(sinceSave.saved, stored.cur) : stored
  const order = textsOf(sinceSave.order)
  const placeOf = ({ id }: Block) => (order.includes(id) ? order.indexOf(id) : order.length)
  const ordered = [...blocks, ...added].sort((one, other) => placeOf(one) - placeOf(other))
  const header = withFields(stored, { ...saved, blocks: [] }, { ...state, blocks: [] })
  return { ...header, next: state.next, blocks: sortBlocksByPart(ordered) }
}
