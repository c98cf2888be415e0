import {
  dropRecoverySnapshot,
  keepApart,
  type RecoverySnapshot,
  saveRecoverySnapshot,
} from '../../core/profile/editor-handover.ts'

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
  let latest: RecoverySnapshot | undefined
  /** One that local storage has no room for is kept apart. */
  let isApart = false

  function cancel() {
    clearTimeout(pause)
    pause = undefined
  }

  function clear() {
    cancel()
    latest = undefined
    isApart = false
    dropRecoverySnapshot(key)
  }

  function flush() {
    if (pause === undefined) return
    cancel()
    const work = unsavedWork()
    if (!work) return clear()
    const { changes, ...whole } = work
    const snapshot = { ...whole, key, at: Date.now() }
    latest = snapshot
    if (saveRecoverySnapshot(snapshot)) return
    if (!changes || !saveRecoverySnapshot({ ...snapshot, state: changes })) void keepLarge(snapshot)
  }

  async function keepLarge(snapshot: RecoverySnapshot) {
    const point = () => saveRecoverySnapshot({ ...snapshot, state: {}, isApart: true })
    // It takes a while: until then the one before has to do.
    if (isApart) point()
    const isKept = await keepApart(snapshot)
    if (!isKept || latest !== snapshot) return
    isApart = true
    point()
  }

  function schedule() {
    cancel()
    pause = setTimeout(flush, SNAPSHOT_DELAY)
  }

  return { schedule, flush, clear, cancel }
}
