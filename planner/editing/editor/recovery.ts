import type { StoreApi } from 'zustand/vanilla'
import { dropWork, keepWork, markAsOpen, type WorkKey } from '../../core/profile/device-work.ts'
import type { UnsavedWork } from '../../core/profile/editor-handover.ts'
import { drawingCount } from '../frames/drawing.ts'

const SNAPSHOT_DELAY_MS = 300

/** Keeps an editor's unsaved work on the device, for the case that the page is killed. */
export interface Recovery {
  /** Keeps other windows from offering to recover this work, until the returned function is called. */
  hold(): () => void
  /** Writes a new snapshot whenever a pause follows a change. The returned function ends that; the snapshot stays. */
  follow(versions: Pick<StoreApi<unknown>, 'subscribe'>): () => void
  /** Writes the snapshot that is due, without waiting for the pause. */
  flush(): Promise<unknown> | undefined
  /** Writes a snapshot at once. It contains the finished `drawings`, whose own copies on the device are deleted. */
  keep(drawings: readonly WorkKey[]): void
  /** Deletes the snapshot, as the work was saved or given up. */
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
    pause = setTimeout(flush, SNAPSHOT_DELAY_MS)
  }

  function follow(versions: Pick<StoreApi<unknown>, 'subscribe'>) {
    const ends = [versions.subscribe(schedule), drawingCount.subscribe(schedule), cancel]
    return () => {
      for (const end of ends) end()
    }
  }

  return { hold: () => markAsOpen(key), follow, flush, keep, clear }
}
