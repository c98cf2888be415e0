import type { CloudStore } from '../../core/cloud/store.ts'
import { readListsDoc, updateListsDoc } from '../../core/trees/lists-doc.ts'
import { treeStore } from '../../core/trees/tree-store.ts'
import { editedFields, type ListsEdit, type OwnLists, readOwnLists } from './own-lists.ts'

export const noOwnLists: OwnLists = readOwnLists({})

export const ownListsStore = treeStore({ own: noOwnLists }, async (tree, store: CloudStore) => ({
  own: readOwnLists(await readListsDoc(store, tree)),
}))

/** Lists that can't be read stay as they are, empty at first: the catalogues are there all the same. */
export async function loadOwnLists(store: CloudStore, tree: string): Promise<void> {
  ownListsStore.open(tree)
  await ownListsStore.load(tree, store).catch(() => {})
}

/**
 * Shows an edit at once and makes it to the lists as they are stored, never to those on the screen: these may be
 * unread, or older than another device's. When the write fails the edit stays on the screen until the next load.
 */
export async function editOwnLists(store: CloudStore, tree: string, edit: ListsEdit): Promise<void> {
  ownListsStore.show(tree, ({ own }) => ({ own: edit(own) }))
  await updateListsDoc(store, tree, stored => editedFields(stored, edit))
}
