import { readLocalJson, removeLocal, writeLocal } from '../../../common/local-storage.ts'
import { isRecord, textOf } from '../base/stored.ts'
import type { View } from './context.ts'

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
} = {}

export const navMemory: {
  view: View
  /** Where the open editor was entered from. */
  from: View
} = { view: 'dash', from: 'dash' }

/** An editor's unsaved work as the device keeps it, for the case that the app closes. */
export interface RecoverySnapshot {
  /** The saved session or exercise that was edited; empty for a new one. */
  readonly id: string
  readonly name: string
  /** The editor's whole working state. */
  readonly state: object
  readonly at: number
}

/** Unsaved work that the editor about to open is to go on with. */
export const pendingRecovery: { [K in EditorKind]?: Pick<RecoverySnapshot, 'id' | 'state'> } = {}

export function recoveryKey(kind: EditorKind, tree: string): string {
  return `velmar-norba-rec-${kind}-${tree}`
}

/** What browsers give a site's local storage, in characters. */
const LOCAL_ROOM = 5 * 1024 * 1024

/** When it doesn't fit there is none: an older one would bring back older work. */
export function saveRecoverySnapshot(kind: EditorKind, tree: string, snapshot: RecoverySnapshot): void {
  const isKept =
    roomLeft(snapshot, LOCAL_ROOM) >= 0 && writeLocal(recoveryKey(kind, tree), JSON.stringify(snapshot))
  if (!isKept) clearRecoverySnapshot(kind, tree)
}

/** The most that a value's JSON text leaves of a room, without building it. Counting stops below zero. */
function roomLeft(value: unknown, room: number): number {
  if (typeof value === 'string') return room - value.length
  if (typeof value !== 'object' || value === null) return room - 1
  let left = room
  for (const part of Object.values(value)) {
    left = roomLeft(part, left - 1)
    if (left < 0) break
  }
  return left
}

export function clearRecoverySnapshot(kind: EditorKind, tree: string): void {
  removeLocal(recoveryKey(kind, tree))
}

/** Nothing for a snapshot that holds no work to go on with; such a one is removed. */
export function readRecoverySnapshot(kind: EditorKind, tree: string): RecoverySnapshot | undefined {
  const stored = readLocalJson(recoveryKey(kind, tree))
  if (isRecord(stored) && isRecord(stored.state))
    return {
      id: textOf(stored.id),
      name: textOf(stored.name),
      state: stored.state,
      at: Number(stored.at) || 0,
    }
  clearRecoverySnapshot(kind, tree)
  return undefined
}
