import { foldText } from '../../../common/text.ts'

/** Which items a list is to show. */
export interface ListScope {
  readonly favOnly: boolean
  /** The open folder; empty at the top level and among the favourites. */
  readonly folderId: string
  readonly words: readonly string[]
}

export interface Findable {
  readonly fav: boolean
  /** Empty if the item is in no folder. */
  readonly folderId: string
  /** Lies below the folder of a hidden team. */
  readonly isHidden?: boolean
  /** All that a search looks through, in lower case and without accents. */
  readonly text: string
}

export function searchWords(query: string): string[] {
  return foldText(query).split(/\s+/).filter(Boolean)
}

export function itemsInScope<T extends Findable>(items: readonly T[], scope: ListScope): T[] {
  return items.filter(item => belongs(item, scope) && scope.words.every(word => item.text.includes(word)))
}

/** A search at the top level looks into every folder; inside a folder, only at its own items. */
function belongs(item: Findable, { favOnly, folderId, words }: ListScope): boolean {
  if (favOnly) return item.fav && !item.isHidden
  if (!folderId && words.length) return !item.isHidden
  return item.folderId === folderId
}

/** Describes each item once, so that a card whose item stayed the same is not rendered again. */
export function memoized<Item extends object, Listed>(
  describe: (item: Item) => Listed,
): (item: Item) => Listed {
  const described = new WeakMap<Item, Listed>()
  return item => {
    if (!described.has(item)) described.set(item, describe(item))
    return described.get(item)!
  }
}
