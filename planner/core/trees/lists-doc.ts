import { recordOf, type StoredRecord } from '../base/stored.ts'
import type { CloudStore } from '../cloud/store.ts'
import { readToShow, updateDoc } from '../cloud/update-doc.ts'

/**
 * Changes the document `opts/lists`, which holds a profile's folders beside its own categories and materials.
 * `change` gets what is stored and returns the fields to replace; the others stay.
 */
export async function updateListsDoc(
  store: CloudStore,
  tree: string,
  change: (lists: StoredRecord) => StoredRecord,
): Promise<void> {
  await updateDoc(store, listsPath(tree), stored => ({ ...recordOf(stored), ...change(recordOf(stored)) }))
}

export async function readListsDoc(store: CloudStore, tree: string): Promise<StoredRecord> {
  return recordOf((await readToShow(store, listsPath(tree))).data())
}

export function listsPath(tree: string): string {
  return `${tree}/opts/lists`
}
