import { useEffect, useMemo } from 'react'
import { loadFolders, useFolderStore } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { ITEM_KINDS } from '../cards/item-kinds.ts'
import { useItemCounts, useOpenFolder } from '../folders/open-folder.ts'
import { listedCards } from '../folders/selection.ts'
import { type Findable, itemsInScope, searchWords } from './list-scope.ts'
import { LIST_TEXTS } from './list-texts.ts'

/** Finds the items to list: those that match the search, in the open folder or among the favourites. */
export function useListed<T extends Findable & { readonly id: string }>(
  kind: ListKind,
  all: readonly T[],
  query: string,
  favOnly: boolean,
) {
  const open = useOpenFolder(kind)
  const folder = favOnly ? undefined : open
  const folderId = folder?.id ?? ''
  const words = useMemo(() => searchWords(query), [query])
  const listed = useMemo(
    () => itemsInScope(all, { favOnly, folderId, words }),
    [all, favOnly, folderId, words],
  )
  useEffect(() => {
    listedCards.items = listed
  }, [listed])
  const { total } = useItemCounts(kind)
  // A folder is not empty when the folders in it have something.
  const isEmpty = !listed.length && (words.length > 0 || !total.get(folderId))
  return { folder, scope: { favOnly, folderId, words }, listed, isEmpty }
}

/**
 * Loads folders and items if `profile-data.ts` could not at the start. Once the number of items hasn't changed for a moment,
 * completes those that earlier versions of the app have saved. `say` sets the list's message line.
 */
export function useListUpkeep(
  kind: ListKind,
  isLoaded: boolean,
  count: number,
  say: (message: string) => void,
): void {
  const { store, dataPath, prof } = useApp()
  const tree = dataPath()
  const hasFolders = useFolderStore(state => state.loaded)
  const { load, complete, completeAfterMs } = ITEM_KINDS[kind]

  useEffect(() => {
    if (!hasFolders) loadFolders(store, tree).catch(() => {})
  }, [store, tree, hasFolders])

  useEffect(() => {
    say('')
    if (!isLoaded) load(store, tree).catch(() => say(LIST_TEXTS[kind].loadFailure))
  }, [store, tree, isLoaded, kind, load, say])

  const mayComplete = !isViewer(prof)
  useEffect(() => {
    if (!mayComplete || !count) return
    const timer = setTimeout(complete, completeAfterMs, store, tree)
    return () => clearTimeout(timer)
  }, [store, tree, mayComplete, count, complete, completeAfterMs])
}
