import { newId } from '../base/ids.ts'
import { isRecord, type StoredRecord, textOf } from '../base/stored.ts'
import { cutOffWorks, dropWorkOf, LARGE_MS, type WorkKey } from './device-work.ts'
import { type EditorOpening, normalizeSpot } from './editor-opening.ts'

/** What the editors, the frame and the start of the app hand each other. */

/** The session or the exercise editor. */
export type EditorKind = 'tr' | 'ex'

/** Filled by the editor that is open. */
export const editorLeaveHook: {
  /** Leaves the editor, after asking when there are unsaved changes. */
  leave?: () => void
  /** Where to go once it has been left, in place of the usual return. */
  dest?: () => void
  /** Lets the page go without asking, whatever is unsaved. */
  release?: () => void
  /** Keeps the unsaved work on the device, and drops `drawings` kept there that are part of it by now. */
  keep?: (drawings: readonly WorkKey[]) => void
  /** Keeps what has been typed since it was kept last. */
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
  /** What the editor goes on with. */
  readonly state: object
  readonly at: number
  /** The administrator who did it among a coach's data; empty for their owner. */
  readonly by?: string
}

/** Another window has gone on with the work that was asked about, or ended it. */
export const RESOLVED_ELSEWHERE = 'Ya está resuelto en otra ventana.'

const KINDS: readonly EditorKind[] = ['tr', 'ex']

const kindOfEditor = (kind: EditorKind) => `editor ${kind}`

export function newWorkKey(kind: EditorKind, tree: string, name = newId('')): WorkKey {
  return [tree, kindOfEditor(kind), name]
}

/** Work that was cut off when its page ended, and isn't open in any window: sessions before exercises, the newest first. */
export async function unsavedWorkIn(tree: string, by = ''): Promise<UnsavedWork[]> {
  const found = await Promise.all(
    KINDS.map(async kind => {
      const works = await cutOffWorks(tree, kindOfEditor(kind), LARGE_MS)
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

/** Drops all unsaved work on a tree's sessions and exercises, whoever did it. */
export async function dropUnsavedWorkIn(tree: string): Promise<void> {
  await Promise.all(KINDS.map(kind => dropWorkOf(tree, kindOfEditor(kind))))
}
