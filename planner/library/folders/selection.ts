import { eachOf } from '../../core/base/pace.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getExerciseStore, patchExercise } from '../../core/exercises/exercise-store.ts'
import {
  type CardSelection,
  clearSelection,
  getFolderStore,
  patchFolderStore,
  selectedIds,
  showFolderNote,
} from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { getSessionStore, patchSession } from '../../core/sessions/session-store.ts'

export function isSelected(selection: CardSelection | undefined, kind: ListKind, id: string): boolean {
  return selection?.w === kind && selection.ids.has(id)
}

/** What the list on the screen offers to select, cards in folded groups included. The list keeps it up to date. */
export const listedCards: { items: readonly { id: string }[]; folders: readonly { id: string }[] } = {
  items: [],
  folders: [],
}

/** Selects every listed card of the selection's type, or ends the selection when they all are in it. */
export function toggleAll(): void {
  const { msel } = getFolderStore()
  if (!msel) return
  const ids = (msel.f ? listedCards.folders : listedCards.items).map(card => card.id)
  if (ids.length && ids.every(id => msel.ids.has(id))) clearSelection()
  else patchFolderStore({ msel: { ...msel, ids: new Set([...msel.ids, ...ids]) } })
}

/** Marks the selected items as favourites, or unmarks them when they all are. */
export async function favouriteSelection(store: CloudStore, tree: string): Promise<void> {
  const { msel } = getFolderStore()
  if (!msel) return
  const ids = selectedIds()
  const items = msel.w === 'ex' ? getExerciseStore().exs : getSessionStore().saved
  const patch = msel.w === 'ex' ? patchExercise : patchSession
  const fav = items.some(item => msel.ids.has(item.id) && !item.fav)
  clearSelection()
  let note = fav ? `${ids.length} añadidos a favoritos.` : `${ids.length} quitados de favoritos.`
  await eachOf(ids, 8, id =>
    patch(store, tree, id, { fav }).catch(() => {
      note = 'No se pudieron actualizar todos los favoritos.'
    }),
  )
  showFolderNote(note)
}
