import { newExerciseId, newId, newPlaceId } from '../../../core/base/ids.ts'
import { listOf, textOf } from '../../../core/base/stored.ts'
import type { SessionEditorState } from './session-state.ts'

/**
 * The ids of what a save will make: the session, its place on the calendar, its copy for a team's folder, and library
 * exercises by the ids of their blocks. They are chosen before anything is written and kept until the save has succeeded,
 * in the recovery snapshot too: what was cut off is done again, never twice.
 */
export type SaveIds = ReadonlyMap<string, string>

export interface SaveIdsBook {
  /** For the next save of a session, over itself or as a copy. */
  of(state: SessionEditorState, asCopy?: boolean): SaveIds
  /** That save has succeeded. */
  close(state: SessionEditorState, asCopy: boolean): void
}

/** `first` are those of an earlier page, if any. */
export function createSaveIdsBook(opened: SessionEditorState, first: SaveIds = new Map()): SaveIdsBook {
  const keyOf = ({ sitting }: SessionEditorState, asCopy = false) => `${sitting} ${asCopy}`
  const open = new Map([[keyOf(opened), new Map(first)]])

  return {
    of(state, asCopy) {
      const key = keyOf(state, asCopy)
      const ids = open.get(key) ?? new Map<string, string>()
      open.set(key, ids)
      const choose = (what: string, make: () => string) => {
        if (ids.has(what)) return
        let id = make()
        // Many are made in the same moment.
        while ([...ids.values()].includes(id)) id = make()
        ids.set(what, id)
      }
      choose('session', () => newId('t'))
      choose('copy', () => newId('t'))
      choose('place', newPlaceId)
      for (const { id, xid } of state.blocks) if (asCopy || !xid) choose(id, newExerciseId)
      return ids
    },
    close: (state, asCopy) => void open.delete(keyOf(state, asCopy)),
  }
}

/** Those that a recovery snapshot has kept. */
export function normalizeSaveIds(stored: unknown): SaveIds {
  const pairs = listOf(stored).map(pair => listOf(pair).map(textOf))
  return new Map(pairs.flatMap(([what, id]) => (what && id ? [[what, id] as const] : [])))
}
