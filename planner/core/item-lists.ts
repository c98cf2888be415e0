import type { CloudStore } from './cloud/store.ts'
import { updateShown } from './cloud/update-doc.ts'
import { splitExpiredTrash, splitTrash, type Trashable } from './trash.ts'

/** Saved sessions, or the exercises of the library: those in use and those in the trash, the latest first. */
export interface ItemLists<T> {
  readonly live: readonly T[]
  readonly trash: readonly T[]
}

interface Listed extends Trashable {
  readonly id: string
  readonly savedAt: number
}

/** `expired` are the items whose time in the trash is over; they are in neither list. */
export function listItems<T extends Listed>(items: readonly T[]): ItemLists<T> & { expired: T[] } {
  const { live, trash } = splitTrash(items)
  const { keep, old } = splitExpiredTrash(trash)
  return { live: live.toSorted(latestFirst), trash: keep, expired: old }
}

/** The lists once an item has been written: new, changed, put in the trash or taken out of it. */
export function withItem<T extends Listed>(lists: ItemLists<T>, item: T): ItemLists<T> {
  const { live, trash } = withoutItem(lists, item.id)
  return item.delAt
    ? { live, trash: [...trash, item] }
    : { live: [item, ...live].toSorted(latestFirst), trash }
}

export function withoutItem<T extends Listed>({ live, trash }: ItemLists<T>, id: string): ItemLists<T> {
  const isOther = (item: T) => item.id !== id
  return { live: live.filter(isOther), trash: trash.filter(isOther) }
}

/** Where the items of one kind are stored, and how they are shown. */
export interface Shelf<T extends Listed> {
  readonly collection: string
  readonly itemOf: (id: string, stored: unknown) => T
  readonly show: (tree: string, change: (lists: ItemLists<T>) => ItemLists<T>) => void
}

/** Writes an item whole: a new one, a changed one, or one back from the trash. */
export async function writeItem<T extends Listed>(
  shelf: Shelf<T>,
  store: CloudStore,
  tree: string,
  item: T,
): Promise<void> {
  await store.doc(`${tree}/${shelf.collection}/${item.id}`).set(documentOf(item))
  shelf.show(tree, lists => withItem(lists, item))
}

/** Changes fields of an item, in its document as another device may have left it. What is gone there goes here too. */
export function patchItem<T extends Listed>(
  shelf: Shelf<T>,
  store: CloudStore,
  tree: string,
  item: T,
  patch: Partial<NoInfer<T>>,
): Promise<void> {
  const { id } = item
  const show = (document?: Omit<T, 'id'>) =>
    shelf.show(tree, lists => (document ? withItem(lists, { ...document, id } as T) : withoutItem(lists, id)))
  return updateShown(
    store,
    `${tree}/${shelf.collection}/${id}`,
    { seen: documentOf(item), made: documentOf({ ...item, ...patch }), show },
    stored => (stored === undefined ? undefined : documentOf({ ...shelf.itemOf(id, stored), ...patch })),
  )
}

/** A document says its id by its path. */
function documentOf<T extends Listed>({ id, ...document }: T): Omit<T, 'id'> {
  return document
}

function latestFirst(a: Listed, b: Listed): number {
  return b.savedAt - a.savedAt
}
