import type { CloudStore } from './cloud/store.ts'
import { isChanging, updateDoc } from './cloud/update-doc.ts'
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

/**
 * Changes fields of an item: at once in the lists, then in its document as another device may have left it by then.
 * What is gone there goes here too.
 */
export async function patchItem<T extends Listed>(
  { collection, itemOf, show }: Shelf<T>,
  store: CloudStore,
  tree: string,
  item: T,
  patch: Partial<NoInfer<T>>,
): Promise<void> {
  const path = `${tree}/${collection}/${item.id}`
  let written: T | undefined
  show(tree, lists => withItem(lists, { ...item, ...patch }))
  try {
    await updateDoc(store, path, stored => {
      written = stored === undefined ? undefined : { ...itemOf(item.id, stored), ...patch }
      return written && documentOf(written)
    })
  } catch (error) {
    show(tree, lists => withItem(lists, item))
    throw error
  }
  // An answer that lacks a later change would undo it on the screen.
  if (!isChanging(path))
    show(tree, lists => (written ? withItem(lists, written) : withoutItem(lists, item.id)))
}

/** A document says its id by its path. */
function documentOf<T extends Listed>({ id, ...document }: T): Omit<T, 'id'> {
  return document
}

function latestFirst(a: Listed, b: Listed): number {
  return b.savedAt - a.savedAt
}
