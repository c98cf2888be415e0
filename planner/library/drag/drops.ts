import { flushSync } from 'react-dom'
import { eachOf } from '../../core/base/pace.ts'
import type { BlockType } from '../../core/blocks/catalogues.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { changeExercise } from '../../core/exercises/exercise-library.ts'
import { exerciseStore } from '../../core/exercises/exercise-store.ts'
import { clearSelection, reorderFolder, showFolderNote } from '../../core/folders/folder-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import type { View } from '../../core/profile/context.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { glide } from '../../shell/base/screen.ts'
import { dropInFolder } from '../folders/moves.ts'
import { findCard, idOf, isFolder, kindOf } from './card-markup.ts'
import { applyManualOrder } from './manual-order.ts'

/** Where cards were let go. */
export type Drop =
  | { readonly on: 'folder'; readonly folderId: string }
  /** Among the folder cards: before the folder `beforeId`, or last. */
  | { readonly on: 'row'; readonly beforeId: string | undefined }
  /** On another part of the exercise library; `listed` are the exercises that it shows. */
  | { readonly on: 'part'; readonly type: BlockType; readonly listed: readonly string[] }
  /** In the list itself: the ids of its cards in their order before and after the drop. */
  | { readonly on: 'list'; readonly before: readonly string[]; readonly after: readonly string[] }

/** The list in which cards are dragged. */
export interface DragContext {
  readonly store: CloudStore
  readonly tree: string
  readonly view: View
}

export async function carryOut(
  { store, tree, view }: DragContext,
  pressed: HTMLElement,
  ids: readonly string[],
  drop: Drop,
): Promise<void> {
  const kind = kindOf(pressed)
  const list = view === 'favs' ? 'fv' : kind
  if (drop.on === 'folder')
    return dropInFolder(store, tree, { w: kind, f: isFolder(pressed) }, ids, drop.folderId)

  // Rendered before the next paint, or the cards would be seen jumping back first.
  flushSync(() => {
    clearSelection()
    if (drop.on === 'list' && drop.after.join() !== drop.before.join())
      void applyManualOrder(store, tree, kind, list, drop.after, ids)
  })
  if (drop.on === 'row')
    return reorderFolder(store, tree, kind, idOf(pressed), drop.beforeId).catch(() =>
      showFolderNote('No se pudo mover.'),
    )
  if (drop.on === 'part') {
    await changePart(store, tree, ids, drop.type)
    if (drop.listed.length && getSessionStore().sort[list].k === 'manual')
      void applyManualOrder(store, tree, kind, list, [...drop.listed, ...ids], ids)
  }
  reveal(kind, idOf(pressed))
}

async function changePart(store: CloudStore, tree: string, ids: readonly string[], type: BlockType) {
  exerciseStore.show(tree, ({ exs }) => ({
    exs: exs.map(exercise => (ids.includes(exercise.id) ? { ...exercise, type } : exercise)),
  }))
  await eachOf(ids, 8, id =>
    changeExercise(store, tree, id, { type }).catch(() =>
      showFolderNote('No se pudo cambiar la parte de algún ejercicio.'),
    ),
  )
}

function reveal(kind: ListKind, id: string): void {
  const scroll = () => findCard(kind, id)?.scrollIntoView({ block: 'center', behavior: glide() })
  requestAnimationFrame(() => setTimeout(scroll))
}
