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
  /** The groups that are folded, by kind and level: "trf" is sessions' top level, "exs" exercises' subfolders. */
  readonly folded: Readonly<Record<string, boolean>>
  /** A short text that the frame shows. */
  readonly note: string
}

type FolderState = TreeState<FolderData & FolderView>

/** The cards that are selected in one list. */
export interface CardSelection {
  readonly w: ListKind
  /** The list it was begun in. */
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

/** What a screen needs of the state; it is painted again when that changes. */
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

/** The teams that are switched off: their folders no longer show among the sessions. */
export function setHiddenTeamNames(names: readonly string[]): void {
  patchFolderStore({ hidden: new Set(names.map(teamNameKey)) })
  const { fo } = getFolderStore()
  // A new session is filed in the open folder, and would be hidden with it.
  if (fo?.w === 'tr' && isHiddenFolder(getFolderStore(), fo.id)) patchFolderStore({ fo: undefined })
}

/**
 * Changes the folders: at once on the screen, then in what is stored by then, which another device may have changed
 * too. `change` must therefore stand being applied more than once. Refused until the folders have been read.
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

/** Files items in a folder, or in none. Answers the folder. */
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

/** Names a list on the screen: a selection lasts while this stays the same. */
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

/** A selection that is left empty ends. */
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

/** Puts items in the trash, and sessions off the calendar. Answers how many failed. */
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

/** How a text calls one and several items. */
export function itemNouns(kind: string): readonly [one: string, several: string] {
  return kind === 'ex' ? ['ejercicio', 'ejercicios'] : ['entrenamiento', 'entrenamientos']
}
