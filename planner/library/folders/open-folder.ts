import { useMemo } from 'react'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, findFolder, type ListKind } from '../../core/folders/folder-tree.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { countItems } from './folder-rules.ts'

/** Shows a folder's contents; without an id, the list's top level. */
export function openFolder(kind: ListKind, id: string | undefined): void {
  patchFolderStore({ fo: id ? { w: kind, id } : undefined })
  window.scrollTo({ top: 0 })
}

export function useOpenFolder(kind: ListKind): Folder | undefined {
  return useFolderStore(state => (state.fo?.w === kind ? findFolder(state, kind, state.fo.id) : undefined))
}

export function useItemCounts(kind: ListKind): ReturnType<typeof countItems> {
  const tree = useFolderTree()
  const sessions = useSessionStore(state => state.saved)
  const exercises = useExerciseStore(state => state.exs)
  const items = kind === 'ex' ? exercises : sessions
  return useMemo(() => countItems(tree, kind, items), [tree, kind, items])
}
