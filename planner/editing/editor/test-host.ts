import 'fake-indexeddb/auto'
import { afterEach, beforeEach, vi } from 'vitest'
import type { View } from '../../core/profile/context.ts'
import { dropWorkOf } from '../../core/profile/device-work.ts'
import { type EditorKind, editorLeaveHook, unsavedWorkIn } from '../../core/profile/editor-handover.ts'
import type { EditorOpening } from '../../core/profile/editor-opening.ts'
import { resetListStores } from '../../core/shown-tree.ts'
import { type MemoryLibrary, memoryLibrary, TREE } from '../../library/filing/memory-library.ts'
import type { EditorHost } from './editor-host.ts'

/** What surrounds an editor in tests: a profile in the in-memory cloud on 5 March 2026, with time standing still. */
export let library: MemoryLibrary
/** The screens that the editors have asked the app to open. */
export let views: View[]
/** The unsaved work that the next editor is to recover. */
let cutOff: Partial<EditorOpening> | undefined

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  resetListStores()
  library = memoryLibrary()
  views = []
  cutOff = undefined
  editorLeaveHook.dest = undefined
  vi.stubGlobal('localStorage', library.server.device().storage)
})

afterEach(async () => {
  void dropWorkOf(TREE)
  await wait(50)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** Enters the profile, and returns what its next editor takes from the app. */
export async function enteredHost(fields: Partial<EditorHost> = {}): Promise<EditorHost> {
  await library.enter()
  const go = (view: View) => void views.push(view)
  const opening = { from: 'dash', ...fields.opening, ...cutOff } as const
  cutOff = undefined
  return { store: library.store, tree: TREE, readOnly: false, prefs: undefined, go, ...fields, opening }
}

/** Lets time pass, and runs whatever is due meanwhile. */
export async function wait(milliseconds = 0): Promise<void> {
  await vi.advanceTimersByTimeAsync(milliseconds)
}

/** Until the returned function is called, the device refuses to write the documents whose paths match. */
export function refuseWrites(paths: Pick<RegExp, 'test'>, reason = new Error('refused')): () => void {
  const { store } = library
  const doc = store.doc.bind(store)
  const writeDocs = store.writeDocs.bind(store)
  const refuse = () => Promise.reject(reason)
  const refusing = [
    vi
      .spyOn(store, 'doc')
      .mockImplementation(path =>
        paths.test(path) ? { ...doc(path), set: refuse, delete: refuse } : doc(path),
      ),
    vi
      .spyOn(store, 'writeDocs')
      .mockImplementation(writes =>
        writes.some(([path]) => paths.test(path)) ? refuse() : writeDocs(writes),
      ),
  ]
  return () => {
    for (const spy of refusing) spy.mockRestore()
  }
}

export async function snapshot(kind: EditorKind) {
  const reading = unsavedWorkIn(TREE)
  await wait(50)
  return (await reading).find(work => work.kind === kind)
}

/** Makes the next editor recover the unsaved work, as if the page had been killed. Returns the recovered state. */
export async function recover(kind: EditorKind): Promise<object> {
  const { id, folder, spot, key, state } = (await snapshot(kind))!
  cutOff = { id, folder, spot, recovered: { key, state } }
  return state
}
