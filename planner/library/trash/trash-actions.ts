import { eachOf } from '../../core/base/pace.ts'
import { isRecord, recordOf } from '../../core/base/stored.ts'
import { uniqueName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'
import { deleteExercise, exerciseStore } from '../../core/exercises/exercise-store.ts'
import { getFolderStore, itemsOfKind, moveItemsToFolder } from '../../core/folders/folder-store.ts'
import { folderOfItem, isHiddenFolder, type ListKind } from '../../core/folders/folder-tree.ts'
import { deleteSession, sessionStore } from '../../core/sessions/session-store.ts'

const KINDS = {
  tr: { list: sessionStore, collection: 'saved', remove: deleteSession },
  ex: { list: exerciseStore, collection: 'ex', remove: deleteExercise },
}

function trashed(kind: ListKind, id: string) {
  return KINDS[kind].list.getState().trash.find(item => item.id === id)
}

/** Takes an item out of the trash. If its name has been taken meanwhile, it gets a number, such as "Rondo (2)". */
export async function restoreItem(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  id: string,
): Promise<void> {
  const item = trashed(kind, id)
  if (!item) return
  const { list, collection } = KINDS[kind]
  const name = uniqueName(item.name, itemsOfKind(kind))
  const renamed = name !== item.name && { name, ...(kind === 'tr' && { title: name }) }
  const path = `${tree}/${collection}/${id}`
  const restored = (stored: unknown) => {
    if (!isRecord(stored)) return undefined
    const { delAt, ...document } = stored
    return { ...document, ...renamed }
  }
  const folders = getFolderStore()
  // Moves a session out of the folders of a team that is switched off: nobody would see it there.
  if (kind === 'tr' && isHiddenFolder(folders, folderOfItem(folders, kind, id)))
    await moveItemsToFolder(store, tree, kind, [id], '')
  // Another device may delete the item for good before this is uploaded: `mustExist` keeps it from coming back empty.
  await updateDoc(store, path, restored, { mustExist: true })
  if (renamed && kind === 'ex')
    await updateDoc(store, `${tree}/exb/${id}`, body => (isRecord(body) ? { ...body, name } : undefined), {
      mustExist: true,
    })
  await list.refresh(tree, store)
}

/** Deletes an item, unless the server says that another device has restored it: then it shows in its list again. */
export async function deleteForGood(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  id: string,
): Promise<void> {
  const { list, collection, remove } = KINDS[kind]
  const summary = await store.doc(`${tree}/${collection}/${id}`).getToldByServer()
  if (summary.exists && !recordOf(summary.data()).delAt) await list.refresh(tree, store)
  else await remove(store, tree, id)
}

/** Deletes everything in the trash. If an item can't be deleted, goes on with the others and throws at the end. */
export async function emptyTrash(store: CloudStore, tree: string): Promise<void> {
  const items = (['tr', 'ex'] as const).flatMap(kind =>
    KINDS[kind].list.getState().trash.map(({ id }) => ({ kind, id })),
  )
  const failures: unknown[] = []
  await eachOf(items, 8, ({ kind, id }) =>
    deleteForGood(store, tree, kind, id).catch(error => void failures.push(error)),
  )
  if (failures.length) throw failures[0]
}
