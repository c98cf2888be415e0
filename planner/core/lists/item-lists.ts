import { splitExpiredTrash, splitTrash, type Trashable } from './trash.ts'

/** Saved sessions, or the exercises of the library: those in use, the latest first, and those in the trash. */
export interface ItemLists<T> {
  readonly live: readonly T[]
  readonly trash: readonly T[]
}

export interface Listed extends Trashable {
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

function latestFirst(a: Listed, b: Listed): number {
  return b.savedAt - a.savedAt
}
