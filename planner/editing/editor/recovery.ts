import type { StoreApi } from 'zustand/vanilla'
import { dropWork, holdWork, keepWork, type WorkKey } from '../../core/profile/device-work.ts'
import type { UnsavedWork } from '../../core/profile/editor-handover.ts'
import { drawings } from '../frames/drawing.ts'

const SNAPSHOT_DELAY = 300

/** Keeps an editor's unsaved work on the device, for the case that the page is killed. */
export interface Recovery {
  /** For as long as the editor is open: other windows are not to offer its work. The answer ends that. */
  hold(): () => void
  /** Has the snapshot follow what changes, each time after a pause. The answer ends that, and leaves it as it is. */
  follow(versions: Pick<StoreApi<unknown>, 'subscribe'>): () => void
  /** Doesn't wait for the end of that pause. */
  flush(): Promise<unknown> | undefined
  /** At once, in place of drawings that are in the work by now: none leaves the device before that is there. */
  keep(drawings: readonly WorkKey[]): void
  /** The work was saved or given up. */
  clear(): void
}

/** `unsavedWork` returns nothing while everything is saved. */
export function createRecovery(
  key: WorkKey,
  unsavedWork: () => Omit<UnsavedWork, 'key' | 'kind' | 'at'> | undefined,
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
    return keepWork(key, work && { ...work, at: Date.now() }, drawings)
  }

  function flush() {
    return pause === undefined ? undefined : keep()
  }

  function schedule() {
    cancel()
    pause = setTimeout(flush, SNAPSHOT_DELAY)
  }

  function follow(versions: Pick<StoreApi<unknown>, 'subscribe'>) {
    const ends = [versions.subscribe(schedule), drawings.subscribe(schedule), cancel]
    return () => {
      for (const end of ends) end()
    }
  }

  return { hold: () => holdWork(key), follow, flush, keep, clear }
}
