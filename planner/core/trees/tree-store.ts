import { createStore, type StoreApi } from 'zustand/vanilla'
import { CloudError } from '../cloud/cloud-error.ts'

/**
 * A store of one profile's data. It knows which tree it holds and whether it has read that. So it never shows the data of
 * another profile as this one's, and never overwrites a tree that it hasn't read.
 *
 * `initial` is the data of a tree that holds nothing yet, every field included. `readTree` reads a tree; a missing
 * document is an answer ("nothing yet"), a failed read is an error. `view` is what the screens keep beside the
 * data: it stays when another tree opens.
 */
export function treeStore<T extends object, Source extends unknown[] = [], View extends object = object>(
  initial: T,
  readTree: (tree: string, ...source: Source) => Promise<Partial<T>>,
  view = {} as View,
): TreeStore<T, Source, View> {
  type State = TreeState<T & View>
  const store = createStore<State>(() => ({ ...view, ...initial, tree: '', loaded: false }))
  let running: Read<State> | undefined
  /** Changes that are shown, but still to be written. */
  const unwritten = new Set<Change<object, State>>()

  function read(tree: string, source: Source): Promise<void> {
    const own: Read<State> = { changes: [...unwritten], done: Promise.resolve() }
    running = own
    own.done = readTree(tree, ...source)
      .then(answer => {
        // Another tree has been opened since.
        if (running !== own) return
        store.setState(state => own.changes.reduce(merge, { ...state, ...answer, loaded: true }))
      })
      .finally(() => {
        if (running === own) running = undefined
      })
    return own.done
  }

  function assertWritable(tree: string): void {
    const state = store.getState()
    if (!state.loaded || state.tree !== tree) throw new CloudError('velmar/offline-no-data')
  }

  function show(tree: string, change: Change<T, State>, written?: Promise<unknown>): void {
    if (tree !== store.getState().tree) return
    if (written) {
      unwritten.add(change)
      const end = () => void unwritten.delete(change)
      written.then(end, end)
    }
    running?.changes.push(change)
    store.setState(state => merge(state, change))
  }

  function reload(...source: Source): Promise<void> {
    const { tree } = store.getState()
    if (!tree) return Promise.resolve()
    return running?.done ?? read(tree, source)
  }

  async function load(tree: string, ...source: Source): Promise<void> {
    if (tree === store.getState().tree) await reload(...source)
  }

  return {
    ...store,

    open(tree, known) {
      if (tree === store.getState().tree) return
      running = undefined
      unwritten.clear()
      store.setState({ ...initial, ...known, tree, loaded: known !== undefined } as Partial<State>)
    },

    data() {
      const state = store.getState()
      return Object.fromEntries(Object.keys(initial).map(key => [key, state[key as keyof T]])) as T
    },

    reload,

    load,

    async refresh(tree, ...source) {
      await running?.done.catch(() => {})
      await load(tree, ...source)
    },

    assertWritable,

    show,
  }
}

export type TreeState<T> = T & { readonly tree: string; readonly loaded: boolean }

type Change<T, State> = Partial<T> | ((state: State) => Partial<T>)

interface Read<State> {
  done: Promise<void>
  /** Changes that were made since the read began, or weren't written when it began: the answer may lack them. */
  changes: Change<object, State>[]
}

function merge<State extends object>(state: State, change: Change<object, State>): State {
  return { ...state, ...(typeof change === 'function' ? change(state) : change) }
}

export interface TreeStore<T, Source extends unknown[] = [], View = object>
  extends StoreApi<TreeState<T & View>> {
  /** Shows another tree: empty and not loaded at first, or with its `known` data. Does nothing if `tree` is open already. */
  open(tree: string, known?: T): void
  /** The open tree's data, without the view. */
  data(): T
  /** Reads the open tree; callers share a running read. Fails as `readTree` does and then keeps what it held. */
  reload(...source: Source): Promise<void>
  /** Reloads `tree`, but reads nothing when another one has been opened since. */
  load(tree: string, ...source: Source): Promise<void>
  /** Reloads `tree` after data have changed elsewhere. A read that is under way may lack the change: another follows it. */
  refresh(tree: string, ...source: Source): Promise<void>
  /** Throws `velmar/offline-no-data` unless `tree` is the open one and has been read. */
  assertWritable(tree: string): void
  /**
   * Shows a change, but doesn't write it; nothing happens if another tree is open. The change is applied again to the answer
   * of each read that began before it was shown or `written`: a function must bear being applied twice.
   */
  show(tree: string, change: Change<T, TreeState<T & View>>, written?: Promise<unknown>): void
}
