import { useStore } from 'zustand'
import { readLocalJson, writeLocal } from '../../../common/local-storage.ts'
import { eachOf } from '../base/pace.ts'
import { recordOf } from '../base/stored.ts'
import type { CloudStore } from '../cloud/store.ts'
import { updateShown } from '../cloud/update-doc.ts'
import { getExerciseStore, patchExercise } from '../exercises/exercise-store.ts'
import { deletePlace, getSessionStore, patchSession, placesOfSession } from '../sessions/session-store.ts'
import { teamNameKey } from '../time/seasons.ts'
import { listsPath, readListsDoc } from '../trees/lists-doc.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'
import {
  emptyFolderTree,
  type Folder,
  type FolderTree,
  fileItems,
  findFolder,
  folderFits,
  isHiddenFolder,
  type ListKind,
  placeFolder,
  readFolderTree,
  storeFolderTree,
  untangled,
} from './folder-tree.ts'

interface FolderData extends Omit<FolderTree, 'hidden'> {
  /** The open folder. */
  readonly fo: { readonly w: ListKind; readonly id: string } | undefined
  readonly msel: CardSelection | undefined
  /** Folders that are unfolded in the navigation. */
  readonly navx: ReadonlySet<string>
  readonly dlg: FolderDialog | undefined
}

/** What the screens keep; it stays when another profile's folders are shown. */
interface FolderView {
  readonly hidden: ReadonlySet<string>
  /** Which kind of folders, sessions' or exercises', is open in the navigation's sheet. */
  readonly npop: ListKind | undefined
  /** Tab of the favourites. */
  readonly favt: ListKind
  /** Whether the folders of each kind are unfolded in the navigation. */
  readonly navf: Readonly<Record<ListKind, boolean>>
  /** Which groups of folder cards are folded, by their kind and "f" for the top level or "s" for subfolders: "trf". */
  readonly folded: Readonly<Record<string, boolean>>
  /** A short text that the frame shows. */
  readonly note: string
}

type FolderState = TreeState<FolderData & FolderView>

/** The cards that are selected in one list. */
export interface CardSelection {
  readonly w: ListKind
  /** The list in which they were selected, as `listContextKey` names it. */
  readonly key: string
  readonly ids: ReadonlySet<string>
  /** Folders are selected, not what is in them. */
  readonly f: boolean
}

interface FolderDialog {
  readonly k: 'new' | 'del' | 'selmove' | 'seldel'
  readonly w?: ListKind
  readonly parent?: string
  readonly fid?: string
}

const FOLDED_KEY = 'velmar-fcol-v1'
const NOTE_MS = 3500

const nothing: FolderData = {
  ...emptyFolderTree,
  fo: undefined,
  msel: undefined,
  navx: new Set(),
  dlg: undefined,
}

/** The folders of the profile that is shown, and what is open and selected in them. */
export const folderStore = treeStore<FolderData, [CloudStore], FolderView>(
  nothing,
  async (tree, store) => readFolderTree(await readListsDoc(store, tree)),
  {
    hidden: new Set(),
    npop: undefined,
    favt: 'tr',
    navf: { tr: false, ex: false },
    folded: recordOf(readLocalJson(FOLDED_KEY)) as FolderView['folded'],
    note: '',
  },
)

export const getFolderStore = folderStore.getState

/** Returns what `select` takes from the state. The component is rendered again when that changes. */
export function useFolderStore<S>(select: (state: FolderState) => S): S {
  return useStore(folderStore, select)
}

export function patchFolderStore(patch: Partial<Omit<FolderState, 'tree' | 'loaded' | 'fd' | 'fm'>>): void {
  if (patch.folded) writeLocal(FOLDED_KEY, JSON.stringify(patch.folded))
  folderStore.setState(patch)
}

/** Reads the shown profile's folders; nothing happens when `tree` is no longer the one shown. */
export function loadFolders(store: CloudStore, tree: string): Promise<void> {
  return folderStore.load(tree, store)
}

/** Hides the session folders of these teams, which are switched off. */
export function setHiddenTeamNames(names: readonly string[]): void {
  patchFolderStore({ hidden: new Set(names.map(teamNameKey)) })
  const { fo } = getFolderStore()
  // Leaves a folder that is hidden now: a new session would be filed in it, and be hidden, too.
  if (fo?.w === 'tr' && isHiddenFolder(getFolderStore(), fo.id)) patchFolderStore({ fo: undefined })
}

/**
 * Changes the folders on the screen at once, and then the stored ones, which another device may have changed meanwhile. So
 * `change` may run more than once. Fails if the folders haven't been read yet.
 */
export async function changeFolders(
  store: CloudStore,
  tree: string,
  change: (folders: FolderTree) => FolderTree,
): Promise<void> {
  folderStore.assertWritable(tree)
  const changed = (lists: unknown) => ({
    ...recordOf(lists),
    ...storeFolderTree(untangled(change(readFolderTree(lists)))),
  })
  const seen = storeFolderTree(getFolderStore())
  const show = (lists: unknown) => folderStore.show(tree, readFolderTree(lists))
  await updateShown(store, listsPath(tree), { seen, made: changed(seen), show }, changed)
}

/** Files items in a folder, or in none. Returns the folder. */
export async function moveItemsToFolder(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  itemIds: readonly string[],
  folderId: string,
): Promise<Folder | undefined> {
  await changeFolders(store, tree, folders => fileItems(folders, kind, itemIds, folderId))
  return findFolder(getFolderStore(), kind, folderId)
}

/** Moves a folder before another one, or behind its last sibling. */
export function reorderFolder(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  id: string,
  beforeId?: string,
): Promise<void> {
  return changeFolders(store, tree, folders => placeFolder(folders, kind, id, beforeId))
}

export function canMoveFolders(kind: ListKind, ids: readonly string[], destinationId: string): boolean {
  return folderFits(getFolderStore(), kind, ids, destinationId)
}

/** A name for the list on the screen. A selection ends when another list, with another name, is shown. */
export function listContextKey(view: string): string {
  const { favt, fo } = getFolderStore()
  return [view, view === 'favs' ? favt : '', fo ? fo.w + fo.id : ''].join('|')
}

/** Selects a card, beside those of the same list that are selected already. */
export function startSelection(kind: ListKind, key: string, id: string, folders = false): void {
  const { msel } = getFolderStore()
  const goesOn = msel?.w === kind && msel.key === key && msel.f === folders
  const ids = new Set(goesOn ? msel.ids : []).add(id)
  patchFolderStore({ msel: { w: kind, key, ids, f: folders } })
}

/** Deselecting the last card ends the selection. */
export function toggleSelection(id: string): void {
  const { msel } = getFolderStore()
  if (!msel) return
  const ids = new Set(msel.ids)
  if (!ids.delete(id)) ids.add(id)
  patchFolderStore({ msel: ids.size ? { ...msel, ids } : undefined })
}

export function clearSelection(): void {
  patchFolderStore({ msel: undefined })
}

/** The selected cards that still exist, without automatic folders. */
export function selectedIds(): string[] {
  const { msel, fd } = getFolderStore()
  if (!msel) return []
  const items = msel.f ? fd[msel.w].filter(folder => !folder.auto) : itemsOfKind(msel.w)
  return items.map(item => item.id).filter(id => msel.ids.has(id))
}

export function itemsOfKind(kind: ListKind): readonly { readonly id: string; readonly name: string }[] {
  return kind === 'ex' ? getExerciseStore().exs : getSessionStore().saved
}

/** Moves items to the trash, and takes sessions off the calendar. Returns how many items failed. */
export async function trashItems(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  itemIds: readonly string[],
): Promise<number> {
  let failures = 0
  const count = () => {
    failures++
  }
  await eachOf(itemIds, 8, id => trashItem(store, tree, kind, id).catch(count))
  return failures
}

async function trashItem(store: CloudStore, tree: string, kind: ListKind, id: string): Promise<void> {
  const delAt = Date.now()
  if (kind === 'ex') return patchExercise(store, tree, id, { delAt })
  const places = placesOfSession(id)
  await patchSession(store, tree, id, { delAt })
  for (const place of places) await deletePlace(store, tree, place.id)
}

export async function trashSelection(store: CloudStore, tree: string): Promise<void> {
  const { msel } = getFolderStore()
  if (!msel) return
  const ids = selectedIds()
  clearSelection()
  const failures = await trashItems(store, tree, msel.w, ids)
  const count = `${ids.length} ${ids.length === 1 ? 'eliminado' : 'eliminados'}`
  showFolderNote(failures ? 'No se pudieron eliminar todos.' : `${count}. Están en la papelera.`)
}

let noteTimer: ReturnType<typeof setTimeout> | undefined

export function showFolderNote(note: string): void {
  patchFolderStore({ note })
  clearTimeout(noteTimer)
  noteTimer = setTimeout(() => patchFolderStore({ note: '' }), NOTE_MS)
}

export function itemNouns(kind: string): readonly [one: string, several: string] {
  return kind === 'ex' ? ['ejercicio', 'ejercicios'] : ['entrenamiento', 'entrenamientos']
}
