import { removeLocal } from '../../../common/local-storage.ts'
import { type RecoverySnapshot, saveRecoverySnapshot } from '../../core/profile/editor-handover.ts'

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

interface UnsavedWork extends Pick<RecoverySnapshot, 'id' | 'name' | 'state'> {
  /** The state without what is saved anyway, for when the whole has no room on the device. */
  readonly changes?: object
}

/** `unsavedWork` returns nothing while everything is saved. */
export function createRecovery(key: string, unsavedWork: () => UnsavedWork | undefined): Recovery {
  let pause: ReturnType<typeof setTimeout> | undefined

  function cancel() {
    clearTimeout(pause)
    pause = undefined
  }

  function clear() {
    cancel()
    removeLocal(key)
  }

  function flush() {
    if (pause === undefined) return
    cancel()
    const work = unsavedWork()
    if (!work) return clear()
    const { changes, ...whole } = work
    const snapshot = { ...whole, key, at: Date.now() }
    if (!saveRecoverySnapshot(snapshot) && changes) saveRecoverySnapshot({ ...snapshot, state: changes })
  }

  function schedule() {
    cancel()
    pause = setTimeout(flush, SNAPSHOT_DELAY)
  }

  return { schedule, flush, clear, cancel }
}
