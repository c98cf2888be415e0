import { sameJson } from '../base/same-json.ts'
import { numberOf, recordOf, textsOf } from '../base/stored.ts'
import type { CloudStore } from '../cloud/store.ts'
import { readToShow, updateDoc } from '../cloud/update-doc.ts'
import { normalizeSort, type SortState } from './sorting.ts'

/** What the planner learns while a profile uses it; the document `opts/ui` of the profile's tree. */
interface UiOptions {
  /** How the lists are sorted. */
  readonly sort?: SortState
  /** How often each material was picked, and the latest ones. */
  readonly mu?: Readonly<Record<string, number>>
  readonly mr?: readonly string[]
  /** Layouts of the card grids by their ids. */
  readonly sl?: Readonly<Record<string, unknown>>
}

type Change = (options: UiOptions) => UiOptions

interface Binding {
  readonly store: CloudStore
  readonly tree: string
  options: UiOptions
  /** Changes still to be written. They will be applied to the stored options, as `options` may never have been read. */
  changes: Change[]
  timer?: ReturnType<typeof setTimeout>
}

const SAVE_AFTER_MS = 1500
const RECENT_MATERIALS = 12
const USUAL_MATERIALS = 6

let bound: Binding | undefined

/**
 * Switches to the options of a tree and returns them, empty when they can't be read. Unsaved changes to the previous tree's
 * options are saved there. `prefers` changes what is shown, not what is stored.
 */
export async function bindUiOptions(
  store: CloudStore,
  tree: string,
  prefers: Change = options => options,
): Promise<UiOptions> {
  if (bound) void save(bound)
  const binding: Binding = { store, tree, options: prefers({}), changes: [] }
  bound = binding
  const stored = await readToShow(store, optionsPath(tree)).catch(() => undefined)
  binding.options = applied(prefers(normalise(stored?.data())), binding.changes)
  return binding.options
}

export function getUiOptions(): UiOptions {
  return bound?.options ?? {}
}

/**
 * Replaces some options, and saves them a moment later. If a new value builds on the old one, pass a function: it is called
 * again with what is stored by then.
 */
export function patchUiOptions(patch: UiOptions | ((options: UiOptions) => UiOptions)): void {
  if (!bound) return
  const change: Change = options => ({
    ...options,
    ...(typeof patch === 'function' ? patch(options) : patch),
  })
  const next = change(bound.options)
  if (JSON.stringify(next) === JSON.stringify(bound.options)) return
  bound.options = next
  bound.changes.push(change)
  clearTimeout(bound.timer)
  bound.timer = setTimeout(save, SAVE_AFTER_MS, bound)
}

/** Saves at once what is still to be written; what can't be saved now waits for the next change. */
export async function saveUiOptions(): Promise<void> {
  if (bound) await save(bound)
}

/** Forgets the options at sign-out, unsaved changes included. */
export function resetUiOptions(): void {
  if (!bound) return
  clearTimeout(bound.timer)
  bound.changes = []
  bound = undefined
}

/** The tree's options are being deleted: what was still to be written for them must not bring them back. */
export function emptyUiOptions(tree: string): void {
  if (bound?.tree !== tree) return
  clearTimeout(bound.timer)
  bound.changes = []
  bound.options = {}
}

export function countMaterialUse(name: string): void {
  patchUiOptions(({ mu, mr = [] }) => {
    const uses = new Map(Object.entries(mu ?? {}))
    uses.set(name, (uses.get(name) ?? 0) + 1)
    return {
      mu: Object.fromEntries(uses),
      mr: [name, ...mr.filter(other => other !== name)].slice(0, RECENT_MATERIALS),
    }
  })
}

/**
 * The available materials that were used most. Of those used equally often, any that `mr` no longer lists come first, then
 * the latest.
 */
export function usualMaterials(available: readonly string[]): string[] {
  const { mu = {}, mr = [] } = getUiOptions()
  return Object.entries(mu)
    .filter(([name, uses]) => uses > 0 && available.includes(name))
    .sort(([a, usesA], [b, usesB]) => usesB - usesA || mr.indexOf(a) - mr.indexOf(b))
    .slice(0, USUAL_MATERIALS)
    .map(([name]) => name)
}

async function save(binding: Binding): Promise<void> {
  clearTimeout(binding.timer)
  if (!binding.changes.length) return
  let written: Change[] = []
  try {
    await updateDoc(binding.store, optionsPath(binding.tree), stored => {
      // Takes the changes only now: while the document was read, some may have been added, or all dropped.
      written = binding.changes
      binding.changes = []
      const options = normalise(stored)
      const next = applied(options, written)
      return sameJson(next, options) ? undefined : next
    })
  } catch {
    binding.changes = [...written, ...binding.changes]
  }
}

function applied(options: UiOptions, changes: readonly Change[]): UiOptions {
  return changes.reduce((next, change) => change(next), options)
}

function optionsPath(tree: string): string {
  return `${tree}/opts/ui`
}

function normalise(document: unknown): UiOptions {
  const stored = recordOf(document)
  return {
    ...stored,
    ...(stored.sort !== undefined && { sort: normalizeSort(stored.sort) }),
    ...(stored.mu !== undefined && { mu: countsOf(stored.mu) }),
    ...(stored.mr !== undefined && { mr: textsOf(stored.mr) }),
    ...(stored.sl !== undefined && { sl: recordOf(stored.sl) }),
  }
}

function countsOf(value: unknown): Record<string, number> {
  return Object.fromEntries(Object.entries(recordOf(value)).map(([name, uses]) => [name, numberOf(uses)]))
}
