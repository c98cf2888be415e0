import { localKeys, readLocalJson, removeLocal, writeLocal } from '../../../common/local-storage.ts'
import { newId } from '../base/ids.ts'
import { taskQueue } from '../base/pace.ts'
import { isRecord, recordOf, textOf } from '../base/stored.ts'
import type { View } from './context.ts'
import { dropWork, keepWork, readWork, type WorkKey } from './device-work.ts'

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
  /** Local storage has no room for the state: `device-work.ts` keeps it. */
  readonly isApart?: boolean
  readonly at: number
}

type HandedWork = Pick<RecoverySnapshot, 'key' | 'id' | 'state' | 'isApart'>

/** Unsaved work that the editor about to open is to go on with. */
export const pendingRecovery: { [K in EditorKind]?: HandedWork } = {}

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

const apart = (key: string): WorkKey => [key, '', '']

/** Keeps a state that local storage has no room for. Answers whether the device has: the snapshot is still to say so. */
export function keepApart({ key, state }: RecoverySnapshot): Promise<boolean> {
  return keepWork(apart(key), { ...state })
}

/** The state to go on with; fails when the device doesn't give it. */
export async function stateOf({ key, state, isApart }: HandedWork): Promise<object> {
  if (!isApart) return state
  const kept = await readWork(apart(key))
  if (!kept) throw new Error('sin copia')
  return kept
}

/** The work was saved or given up. */
export function dropRecoverySnapshot(key: string): void {
  removeLocal(key)
  void dropWork(apart(key))
  void noteEnd(key)
  copySnapshots()
}

/**
 * When work was last saved or given up, by its key. After a browser that is killed, local storage may still hold what was
 * saved since, and would bring back an older state.
 */
const ENDS: WorkKey = ['velmar-norba-rec', '', '']
const A_DAY = 86_400_000

const inTurn = taskQueue()

function noteEnd(key: string): Promise<unknown> {
  const now = Date.now()
  return inTurn(async () => {
    const ends = Object.entries(recordOf(await readWork(ENDS)))
    const recent = ends.filter(([, at]) => Number(at) > now - A_DAY)
    await keepWork(ENDS, { ...Object.fromEntries(recent), [key]: now })
  })
}

/** Without the snapshots of work that was saved or given up since. */
export async function stillUnsaved<S extends RecoverySnapshot>(snapshots: readonly S[]): Promise<S[]> {
  if (!snapshots.length) return []
  const ends = recordOf(await readWork(ENDS))
  return snapshots.filter(({ key, at }) => {
    const isUnsaved = !(Number(ends[key]) >= at)
    if (!isUnsaved) removeLocal(key)
    return isUnsaved
  })
}

/** The snapshots once more, by their keys: as they were when the app last went out of sight, or work ended. */
const COPIES: WorkKey = ['velmar-norba-rec', '', 'copies']

/**
 * For when the app goes out of sight. A phone may end the browser there, when the camera opens for example, and with it
 * what local storage hasn't brought to the disk yet. Work that has ended must not stay in the copy.
 */
export function copySnapshots(): void {
  const keys = localKeys(key => key.startsWith('velmar-norba-rec-'))
  void keepWork(COPIES, Object.fromEntries(keys.map(key => [key, readLocalJson(key)])))
}

/** Puts back what local storage has lost. */
export async function restoreSnapshots(): Promise<void> {
  const madeAt = (snapshot: unknown) => Number(recordOf(snapshot).at) || 0
  for (const [key, copy] of Object.entries(recordOf(await readWork(COPIES))))
    if (madeAt(copy) > madeAt(readLocalJson(key))) writeLocal(key, JSON.stringify(copy))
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
  for (const kind of ['tr', 'ex'] as const) localKeys(isKeyOf(kind, tree)).forEach(dropRecoverySnapshot)
}

/** The newest first. One that holds no work to go on with is removed. */
export function readRecoverySnapshots(kind: EditorKind, tree: string): RecoverySnapshot[] {
  const snapshots = localKeys(isKeyOf(kind, tree)).flatMap(key => {
    const stored = readLocalJson(key)
    if (isRecord(stored) && isRecord(stored.state)) {
      const { id, name, state, isApart, at } = stored
      return {
        ...{ key, id: textOf(id), name: textOf(name), state, at: Number(at) || 0 },
        ...(isApart === true && { isApart }),
      }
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
