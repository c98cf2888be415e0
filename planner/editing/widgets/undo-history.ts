import { createStore, type StoreApi } from 'zustand/vanilla'
import { sameJson } from '../../core/base/same-json.ts'
import { showAroundReader } from './kept-caret.ts'

const editorUndoLimit = 50
/** A pause of so many milliseconds turns a burst of edits into one step. */
const editorUndoDelay = 900
/** How many steps the menu offers. */
const recentChangesShown = 5

export interface UndoControls {
  readonly canUndo: boolean
  readonly canRedo: boolean
  /** What the last steps changed, newest first. */
  readonly recent: readonly string[]
  undo(): void
  redo(): void
  /** Goes back to before the step at that position of `recent`. */
  jump(index: number): void
}

export interface UndoHistory<S> {
  readonly controls: StoreApi<UndoControls>
  /** To be called with the editor's state after each edit. */
  record(state: S): void
  /** Changes all kept states and the one on the screen, without making a step: for what a save or another device changes. */
  amend(change: (state: S) => S): void
  /** Makes a step of the edits since the last one, without waiting for a pause. */
  commit(): void
}

interface Step<S> {
  readonly state: S
  readonly label: string
}

/** Keeps whole states, which share whatever didn't change. `show` puts one into the editor. */
export function createUndoHistory<S>(
  first: S,
  show: (state: S) => void,
  labelOf: (before: S, after: S) => string,
): UndoHistory<S> {
  let undos: Step<S>[] = []
  let redos: Step<S>[] = []
  /** The state at the last commit. */
  let baseline = first
  let latest = first
  let pause: ReturnType<typeof setTimeout> | undefined

  const controls = createStore<UndoControls>(() => ({
    canUndo: false,
    canRedo: false,
    recent: [],
    undo: () => travel('back', 1),
    redo: () => travel('forward', 1),
    jump: index => travel('back', index + 1),
  }))

  function refresh() {
    const { canUndo, canRedo, recent } = controls.getState()
    const next = {
      canUndo: undos.length > 0 || !sameJson(baseline, latest),
      canRedo: redos.length > 0,
      recent: undos
        .slice(-recentChangesShown)
        .map(step => step.label)
        .reverse(),
    }
    if (!sameJson(next, { canUndo, canRedo, recent })) controls.setState(next)
  }

  function commit() {
    clearTimeout(pause)
    if (sameJson(baseline, latest)) return
    undos = [...undos, { state: baseline, label: labelOf(baseline, latest) }].slice(-editorUndoLimit)
    redos = []
    baseline = latest
    refresh()
  }

  function travel(direction: 'back' | 'forward', steps: number) {
    commit()
    const [from, to] = direction === 'back' ? [undos, redos] : [redos, undos]
    if (!from.length) return
    for (const { state, label } of from.splice(-steps).reverse()) {
      to.push({ state: latest, label })
      latest = state
    }
    baseline = latest
    show(latest)
    refresh()
  }

  return {
    controls,
    commit,

    record(state) {
      latest = state
      clearTimeout(pause)
      pause = setTimeout(commit, editorUndoDelay)
      refresh()
    },

    amend(change) {
      const amended = (step: Step<S>) => ({ ...step, state: change(step.state) })
      undos = undos.map(amended)
      redos = redos.map(amended)
      baseline = change(baseline)
      latest = change(latest)
      showAroundReader(() => show(latest))
      refresh()
    },
  }
}
