import { uniqueName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  changeExercise,
  loadExerciseBody,
  saveBlockAsExercise,
} from '../../core/exercises/exercise-library.ts'
import { getExerciseStore, patchExercise } from '../../core/exercises/exercise-store.ts'
import { getFolderStore, moveItemsToFolder } from '../../core/folders/folder-store.ts'
import { folderOfItem } from '../../core/folders/folder-tree.ts'
import { getSessionStore, patchSession } from '../../core/sessions/session-store.ts'
import { folderOfSession } from '../filing/chains.ts'
import { writeSessionCopy } from '../filing/session-copies.ts'
import type { Named } from '../previews/item-report.ts'

export async function renameSession(
  store: CloudStore,
  tree: string,
  session: Named,
  text: string,
): Promise<void> {
  const name = newName(session, text, getSessionStore().saved)
  if (name) await patchSession(store, tree, session.id, { name, title: name })
}

export async function renameExercise(
  store: CloudStore,
  tree: string,
  exercise: Named,
  text: string,
): Promise<void> {
  const name = newName(exercise, text, getExerciseStore().exs)
  if (name) await changeExercise(store, tree, exercise.id, { name })
}

/** The name to store; empty if the item keeps its old one. */
function newName(item: Named, text: string, items: readonly Named[]): string {
  return text.trim() === item.name ? '' : uniqueName(text, items, item.id)
}

/** Copies a session into the same folder. The copy is on no day of the calendar. */
export async function duplicateSession(
  store: CloudStore,
  tree: string,
  id: string,
  asFavourite: boolean,
): Promise<void> {
  const session = itemOf(getSessionStore().saved, id)
  const summary = {
    ...session,
    name: copyName(session.name || 'Entrenamiento'),
    ...{ date: '', team: '', ses: '', mes: '', hand: undefined, tcopy: undefined },
  }
  const copy = await writeSessionCopy(store, tree, id, summary, folderOfSession(id))
  if (asFavourite) await patchSession(store, tree, copy, { fav: true })
}

/** Copies an exercise into the same folder. The copy has the same colour. */
export async function duplicateExercise(
  store: CloudStore,
  tree: string,
  id: string,
  asFavourite: boolean,
): Promise<void> {
  const { name, ccol } = itemOf(getExerciseStore().exs, id)
  const body = await loadExerciseBody(store, tree, id)
  const copy = await saveBlockAsExercise(store, tree, {
    ...body,
    xid: undefined,
    name: uniqueName(copyName(name || 'Ejercicio'), getExerciseStore().exs),
  })
  const folderId = folderOfItem(getFolderStore(), 'ex', id)
  if (folderId) await moveItemsToFolder(store, tree, 'ex', [copy], folderId)
  if (ccol || asFavourite) await patchExercise(store, tree, copy, { ccol, fav: asFavourite })
}

/** The copy of a copy has "(copia)" only once in its name. */
function copyName(name: string): string {
  return `${name.replace(/\s+\(copia\)(\s*\(\d+\))?\s*$/, '')} (copia)`
}

function itemOf<T extends Named>(items: readonly T[], id: string): T {
  const item = items.find(item => item.id === id)
  if (!item) throw new Error('ya no existe')
  return item
}
