import { newId } from '../base/ids.ts'
import { isRecord, type StoredRecord, textOf } from '../base/stored.ts'
import { abandonedWorks, dropWorkOf, LARGE_MS, type WorkKey } from './device-work.ts'
import { type EditorOpening, normalizeSpot } from './editor-opening.ts'

/** What the editors share with the navigation and the start of the app. */

/** The session or the exercise editor. */
export type EditorKind = 'tr' | 'ex'

/** Functions that the open editor sets, for the rest of the app to call. */
export const editorLeaveHook: {
  /** Leaves the editor. If there are unsaved changes, it asks first. */
  leave?: () => void
  /** Set before leaving, and called afterwards: goes on to where the coach wanted to go. */
  dest?: () => void
  /** Lets the browser close the page without asking, even if there are unsaved changes. */
  release?: () => void
  /** Stores the unsaved work on the device, and deletes the `drawings` stored there that are now part of it. */
  keep?: (drawings: readonly WorkKey[]) => void
  /** Stores on the device what has been changed since the last time. */
  flush?: () => Promise<unknown> | undefined
} = {}

/** An editor's unsaved work as the device keeps it, for the case that the app closes. */
export interface UnsavedWork extends Pick<EditorOpening, 'folder' | 'spot'> {
  /** Where the device keeps it. Each piece of work has its own key, so that none replaces another. */
  readonly key: WorkKey
  readonly kind: EditorKind
  /** The saved session or exercise that was edited; empty for a new one. */
  readonly id: string
  readonly name: string
  /** The editor's state, from which it can continue. */
  readonly state: object
  readonly at: number
  /** The id of an administrator who worked on a coach's data; empty if it was the coach. */
  readonly by?: string
}

/** Shown when a coach decides about unsaved work that another window has meanwhile continued or deleted. */
export const RESOLVED_ELSEWHERE = 'Ya está resuelto en otra ventana.'

const KINDS: readonly EditorKind[] = ['tr', 'ex']

/** Stands in a `WorkKey` where other work has the profile: editors keep the work of all profiles together. */
const editorKey = (kind: EditorKind) => `editor ${kind}`

export function newWorkKey(kind: EditorKind, tree: string, name = newId('')): WorkKey {
  return [tree, editorKey(kind), name]
}

/** Unsaved work whose page was closed, and that no window has open now: sessions before exercises, the newest first. */
export async function unsavedWorkIn(tree: string, by = ''): Promise<UnsavedWork[]> {
  const found = await Promise.all(
    KINDS.map(async kind => {
      const works = await abandonedWorks(tree, editorKey(kind), LARGE_MS)
      return works.flatMap(([key, work]) => workOf(key, kind, work)).sort((one, other) => other.at - one.at)
    }),
  )
  return found.flat().filter(work => work.by === by)
}

function workOf(key: WorkKey, kind: EditorKind, stored: StoredRecord): UnsavedWork[] {
  const { id, name, state, at, folder, spot, by } = stored
  if (!isRecord(state)) return []
  const opening = { id: textOf(id), folder: textOf(folder), spot: normalizeSpot(spot) }
  return [{ ...opening, key, kind, name: textOf(name), state, at: Number(at) || 0, by: textOf(by) }]
}

/** Deletes all unsaved work on a tree's sessions and exercises, whoever did it. */
export async function dropUnsavedWorkIn(tree: string): Promise<void> {
  await Promise.all(KINDS.map(kind => dropWorkOf(tree, editorKey(kind))))
}
