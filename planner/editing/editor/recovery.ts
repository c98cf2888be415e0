import {
  clearRecoverySnapshot,
  type EditorKind,
  type RecoverySnapshot,
  saveRecoverySnapshot,
} from '../../core/profile/editor-handover.ts'
import type { EditorHost } from './editor-host.ts'

const SNAPSHOT_DELAY = 300

/** Keeps an editor's unsaved work on the device, for the case that the page is killed. */
export interface Recovery {
  /** The work has changed: the snapshot follows after a pause. */
  schedule(): void
  /** Doesn't wait for the end of that pause. */
  flush(): void
  /** The work was saved or given up. */
  clear(): void
  /** Leaves the snapshot as it is. */
  cancel(): void
}

/** `unsavedWork` returns nothing while everything is saved. */
export function createRecovery(
  kind: EditorKind,
  { tree, readOnly }: EditorHost,
  unsavedWork: () => Omit<RecoverySnapshot, 'at'> | undefined,
): Recovery {
  let pause: ReturnType<typeof setTimeout> | undefined

  function cancel() {
    clearTimeout(pause)
    pause = undefined
  }

  function clear() {
    cancel()
    // A guest shares the tree with its owner, whose work is waiting there.
    if (!readOnly) clearRecoverySnapshot(kind, tree)
  }

  function flush() {
    if (pause === undefined) return
    cancel()
    const work = unsavedWork()
    if (work) saveRecoverySnapshot(kind, tree, { ...work, at: Date.now() })
    else clear()
  }

  function schedule() {
    cancel()
    pause = setTimeout(flush, SNAPSHOT_DELAY)
  }

  return { schedule, flush, clear, cancel }
}
