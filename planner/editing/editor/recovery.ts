import { dropWork, holdWork, keepWork, type WorkKey } from '../../core/profile/device-work.ts'
import type { UnsavedWork } from '../../core/profile/editor-handover.ts'

const SNAPSHOT_DELAY = 300

/** Keeps an editor's unsaved work on the device, for the case that the page is killed. */
export interface Recovery {
  /** For as long as the editor is open: other windows are not to offer its work. The answer ends that. */
  hold(): () => void
  /** The work has changed: the snapshot follows after a pause. */
  schedule(): void
  /** Doesn't wait for the end of that pause. */
  flush(): void
  /** At once, in place of drawings that are in the work by now: none leaves the device before that is there. */
  keep(drawings: readonly WorkKey[]): void
  /** The work was saved or given up. */
  clear(): void
  /** Leaves the snapshot as it is. */
  cancel(): void
}

/** `unsavedWork` returns nothing while everything is saved. */
export function createRecovery(
  key: WorkKey,
  unsavedWork: () => Pick<UnsavedWork, 'id' | 'name' | 'state'> | undefined,
): Recovery {
  let pause: ReturnType<typeof setTimeout> | undefined

  function cancel() {
    clearTimeout(pause)
    pause = undefined
  }

  function clear() {
    cancel()
    void dropWork(key)
  }

  function keep(drawings: readonly WorkKey[] = []) {
    cancel()
    const work = unsavedWork()
    void keepWork(key, work && { ...work, at: Date.now() }, drawings)
  }

  function flush() {
    if (pause !== undefined) keep()
  }

  function schedule() {
    cancel()
    pause = setTimeout(flush, SNAPSHOT_DELAY)
  }

  return { hold: () => holdWork(key), schedule, flush, keep, clear, cancel }
}
