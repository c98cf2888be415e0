import { createStore, type StoreApi } from 'zustand/vanilla'
import { CloudError } from './cloud/cloud-error.ts'

/**
 * A store of one profile's data. It knows whose tree it holds and whether that tree has been read,
 * so that data nobody has read, or another profile's, are never shown as this profile's nor written back.
 *
 * `load` reads a tree; a missing document is an answer ("nothing yet"), a failed read is an error.
 */
export function treeStore<T extends object>(
  initial: T,
  load: (tree: string) => Promise<Partial<T>>,
): TreeStore<T> {
  const store = createStore<TreeState<T>>(() => ({ ...initial, tree: '', loaded: false }))
  let running: Promise<void> | undefined
  // Raised by whatever makes an answer still on its way worthless: another tree, a change made here.
  let edition = 0

  async function read(tree: string): Promise<void> {
    const asked = edition
    const answer = await load(tree)
    if (asked === edition) store.setState({ ...answer, loaded: true } as Partial<TreeState<T>>)
  }

  function assertWritable(tree: string): void {
    const state = store.getState()
    if (!state.loaded || state.tree !== tree) throw new CloudError('velmar/offline-no-data')
  }

  return {
    ...store,

    open(tree) {
      if (tree === store.getState().tree) return
      edition++
      running = undefined
      store.setState({ ...initial, tree, loaded: false }, true)
    },

    reload() {
      const { tree } = store.getState()
      if (!tree) return Promise.resolve()
      if (running) return running
      const run: Promise<void> = read(tree).finally(() => {
        if (running === run) running = undefined
      })
      running = run
      return run
    },

    assertWritable,

    change(tree, part) {
      assertWritable(tree)
      edition++
      running = undefined
      store.setState(part as Partial<TreeState<T>>)
    },
  }
}

export type TreeState<T> = T & { readonly tree: string; readonly loaded: boolean }

export interface TreeStore<T> extends StoreApi<TreeState<T>> {
  /** Shows another tree: at once empty and not loaded. The same tree again changes nothing. */
  open(tree: string): void
  /** Reads the open tree; callers share a running read. Fails as `load` does and then keeps what it held. */
  reload(): Promise<void>
  /** Refuses (`velmar/offline-no-data`) unless `tree` is the open one and has been read. */
  assertWritable(tree: string): void
  /** Changes loaded data; an answer of a read begun earlier no longer counts. */
  change(tree: string, part: Partial<T>): void
}
