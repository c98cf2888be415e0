import {
  localKeys,
  readLocalJson,
  removeLocal,
  removeLocalWhere,
  writeLocal,
} from '../../../common/local-storage.ts'
import { newId } from '../base/ids.ts'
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
  /** Where the device keeps it: no other work takes its place. */
  readonly key: string
  /** The saved session or exercise that was edited; empty for a new one. */
  readonly id: string
  readonly name: string
  /** The editor's whole working state. */
  readonly state: object
  readonly at: number
}

/** Unsaved work that the editor about to open is to go on with. */
export const pendingRecovery: { [K in EditorKind]?: Pick<RecoverySnapshot, 'key' | 'id' | 'state'> } = {}

/** Earlier versions kept one snapshot for each editor and profile, under just this. */
const firstKey = (kind: EditorKind, tree: string) => `velmar-norba-rec-${kind}-${tree}`

export function newRecoveryKey(kind: EditorKind, tree: string): string {
  return `${firstKey(kind, tree)}/${newId('')}`
}

/** What browsers give a site's local storage, in characters. */
const LOCAL_ROOM = 5 * 1024 * 1024

/** Answers whether it fits. Else there is none: an older one would bring back older work. */
export function saveRecoverySnapshot({ key, ...snapshot }: RecoverySnapshot): boolean {
  const isKept = roomLeft(snapshot, LOCAL_ROOM) >= 0 && writeLocal(key, JSON.stringify(snapshot))
  if (!isKept) removeLocal(key)
  return isKept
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

/** For a profile whose work is given up as a whole. */
export function clearRecoverySnapshots(tree: string): void {
  for (const kind of ['tr', 'ex'] as const) removeLocalWhere(isKeyOf(kind, tree))
}

/** The newest first. One that holds no work to go on with is removed. */
export function readRecoverySnapshots(kind: EditorKind, tree: string): RecoverySnapshot[] {
  const snapshots = localKeys(isKeyOf(kind, tree)).flatMap(key => {
    const stored = readLocalJson(key)
    if (isRecord(stored) && isRecord(stored.state)) {
      const { id, name, state, at } = stored
      return { key, id: textOf(id), name: textOf(name), state, at: Number(at) || 0 }
    }
    removeLocal(key)
    return []
  })
  return snapshots.sort((one, other) => other.at - one.at)
}

function isKeyOf(kind: EditorKind, tree: string) {
  const first = firstKey(kind, tree)
  return (key: string) => key === first || key.startsWith(`${first}/`)
}
