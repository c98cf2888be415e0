import { useStore } from 'zustand'
import { isDataImage } from '../../../common/image.ts'
import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { numberOf, recordOf, textOf, textsOf } from '../base/stored.ts'
import type { Block } from '../blocks/block.ts'
import { type BlockType, blockTypeOf } from '../blocks/catalogues.ts'
import type { CloudStore, DocSnapshot, Unread } from '../cloud/store.ts'
import { type CardMarks, cardMarksOf } from '../lists/card-marks.ts'
import { type ItemLists, listItems } from '../lists/item-lists.ts'
import { itemShelf } from '../lists/item-shelf.ts'
import type { SortState } from '../lists/sorting.ts'
import { applyViewerMarks, viewerMarksRead } from '../lists/viewer-marks.ts'
import { getSessionStore, subscribeSessionStore } from '../sessions/session-store.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'

/** What the library shows of an exercise without reading its body. */
interface ExerciseSummary extends CardMarks {
  readonly name: string
  readonly type: BlockType
  /** Minutes. */
  readonly dur: number
  readonly cats: readonly string[]
  /** Names of the materials. */
  readonly mats: readonly string[]
  readonly savedAt: number
  /** The thumbnail as a data URL, and the `THUMBNAIL_VERSION` it was made with. */
  readonly th: string
  readonly thv: number
  /** Absent in exercises of earlier versions until `refreshThumbnails` adds it. */
  readonly cx?: boolean
}

export type LibraryExercise = ExerciseSummary & { readonly id: string }

/** The session editor's request for exercises of the library. */
interface ExercisePick {
  /** Categories that the session has already. */
  readonly dest?: readonly string[]
  /** Exercises of the library that are already in the session. */
  readonly have: readonly string[]
  readonly onPick: (blocks: readonly Block[]) => void
}

interface ExerciseData {
  readonly exs: readonly LibraryExercise[]
  readonly trash: readonly LibraryExercise[]
  /** There may be exercises that this device has never heard of. */
  readonly isUnread: Unread
}

/** What the screens keep; it stays when another profile's library is shown. */
interface ExerciseView {
  /** Search text. */
  readonly xq: string
  readonly xv: 'grid' | 'list'
  /** Always the same as in the session store. */
  readonly sort: SortState
  readonly srtOpen: boolean
  /** The library's message line. */
  readonly xmsg: string
  readonly xpick: ExercisePick | undefined
  /** The part of the session that picked exercises are put into; with `''`, each keeps its own. */
  readonly xas: BlockType | ''
}

type ExerciseState = TreeState<ExerciseData & ExerciseView>

const VIEW_KEY = 'velmar-exview-v1'

const nothing: ExerciseData = { exs: [], trash: [], isUnread: false }

/** The exercise library of the profile that is shown. */
export const exerciseStore = treeStore<ExerciseData, [CloudStore], ExerciseView>(nothing, readExercises, {
  xq: '',
  xv: readLocal(VIEW_KEY) === 'list' ? 'list' : 'grid',
  sort: getSessionStore().sort,
  srtOpen: false,
  xmsg: '',
  xpick: undefined,
  xas: '',
})

subscribeSessionStore(({ sort }) => {
  if (sort !== getExerciseStore().sort) exerciseStore.setState({ sort })
})

export const getExerciseStore = exerciseStore.getState

/** Returns what `select` takes from the state. The component is rendered again when that changes. */
export function useExerciseStore<S>(select: (state: ExerciseState) => S): S {
  return useStore(exerciseStore, select)
}

export function patchExerciseStore(patch: Partial<Omit<ExerciseView, 'sort'>>): void {
  if (patch.xv) writeLocal(VIEW_KEY, patch.xv)
  exerciseStore.setState(patch)
}

/** Reads the shown profile's library; nothing happens when `tree` is no longer the one shown. */
export function loadExercises(store: CloudStore, tree: string): Promise<void> {
  return exerciseStore.load(tree, store)
}

async function readExercises(tree: string, store: CloudStore): Promise<ExerciseData> {
  const { docs, isUnread = false } = await store.doc(tree).collection('ex').get()
  await viewerMarksRead()
  const { live, trash, expired } = listItems(docs.map(exerciseOf))
  void shelf.purge(store, tree, expired, id => deleteExercise(store, tree, id))
  return { exs: live, trash, isUnread }
}

export async function deleteExercise(store: CloudStore, tree: string, id: string): Promise<void> {
  await store.deleteDocs([`${tree}/exb/${id}`, `${tree}/ex/${id}`])
  shelf.remove(tree, id)
}

const shelf = itemShelf<LibraryExercise>({
  kind: 'ex',
  collection: 'ex',
  itemOf: entryOf,
  lists: () => listsOf(getExerciseStore()),
  show(tree, change, written) {
    const changed = (state: ExerciseData) => {
      const { live, trash } = change(listsOf(state))
      return { exs: live, trash }
    }
    exerciseStore.show(tree, changed, written)
  },
  assertWritable: exerciseStore.assertWritable,
})

function listsOf({ exs, trash }: ExerciseData): ItemLists<LibraryExercise> {
  return { live: exs, trash }
}

/** Writes, changes and marks single entries; see `itemShelf`. */
export const writeExercise = shelf.write
export const replaceExercise = shelf.replace
export const patchExercise = shelf.patch
export const completeExercise = shelf.complete
export const markExercise = shelf.mark

function exerciseOf(doc: DocSnapshot): LibraryExercise {
  return applyViewerMarks('ex', entryOf(doc.id, doc.data()))
}

function entryOf(id: string, stored: unknown): LibraryExercise {
  return { ...normalizeExerciseSummary(stored), id }
}

/** A stored entry. Fields that this version doesn't know stay: entries are written back whole. */
export function normalizeExerciseSummary(data: unknown): ExerciseSummary {
  const stored = recordOf(data)
  return {
    ...stored,
    ...cardMarksOf(stored),
    name: textOf(stored.name),
    type: blockTypeOf(stored.type),
    dur: numberOf(stored.dur),
    cats: textsOf(stored.cats),
    mats: textsOf(stored.mats),
    savedAt: numberOf(stored.savedAt),
    th: isDataImage(stored.th) ? stored.th : '',
    thv: numberOf(stored.thv),
    cx: typeof stored.cx === 'boolean' ? stored.cx : undefined,
  }
}
