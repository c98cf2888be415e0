import type { CloudStore } from '../../core/cloud/store.ts'
import { readListsDoc, updateListsDoc } from '../../core/trees/lists-doc.ts'
import { treeStore } from '../../core/trees/tree-store.ts'
import { editedFields, type ListsEdit, type OwnLists, readOwnLists } from './own-lists.ts'

export const noOwnLists: OwnLists = readOwnLists({})

export const ownListsStore = treeStore({ own: noOwnLists }, async (tree, store: CloudStore) => ({
  own: readOwnLists(await readListsDoc(store, tree)),
}))

/** If the lists can't be read, they stay as they are, empty at first. Coaches can still choose from the catalogues. */
export async function loadOwnLists(store: CloudStore, tree: string): Promise<void> {
  ownListsStore.open(tree)
  await ownListsStore.load(tree, store).catch(() => {})
}

/**
 * Shows an edit at once, and saves it by editing the stored lists, not those on the screen: these may not have been read
 * yet, or may lack another device's changes. If saving fails, the edit stays on the screen until the next load.
 */
export async function editOwnLists(store: CloudStore, tree: string, edit: ListsEdit): Promise<void> {
  ownListsStore.show(tree, ({ own }) => ({ own: edit(own) }))
  await updateListsDoc(store, tree, stored => editedFields(stored, edit))
}
