import { createStore, type StoreApi } from 'zustand/vanilla'
import type { Block } from '../../core/blocks/block.ts'
import { createUndoHistory, type UndoHistory } from '../widgets/undo-history.ts'

export interface Versions<S> {
  /** What is being edited. */
  readonly state: S
  /** What was last loaded or saved; nothing when that isn't known. */
  readonly clean: S | undefined
  /** The blocks that were added from the library, as they were then. */
  readonly picked?: readonly Block[]
}

/** What an editor works on, with its undo history. */
export interface WorkingCopy<S> {
  readonly versions: StoreApi<Versions<S>>
  readonly history: UndoHistory<S>
  get(): S
  /** Every edit goes through here. */
  edit(update: (state: S) => S): void
  setClean(clean: S | undefined): void
}

export function createWorkingCopy<S>(
  first: Versions<S>,
  labelOf: (before: S, after: S) => string,
  readOnly: boolean,
): WorkingCopy<S> {
  const versions = createStore<Versions<S>>(() => first)
  const history = createUndoHistory(first.state, state => versions.setState({ state }), labelOf)
  const get = () => versions.getState().state

  return {
    versions,
    history,
    get,
    edit(update) {
      if (readOnly) return
      const state = update(get())
      if (state === get()) return
      history.record(state)
      versions.setState({ state })
    },
    setClean: clean => versions.setState({ clean }),
  }
}
