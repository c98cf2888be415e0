/** Lists whose entries are known by their names: practice fields and staff. */

export interface Entry {
  readonly n: string
}

/** What changed when a card was accepted; `before` is absent for a new entry. */
export interface EntryChange<T> {
  readonly position: number
  readonly before: T | undefined
  readonly after: T
}

/** A position past the end appends. */
export function withEntry<T>(list: readonly T[], position: number, entry: T): T[] {
  return list.toSpliced(position, 1, entry)
}

/** The present position of the entry that had this position and name, or -1. */
export function indexOfEntry(list: readonly Entry[], position: number, name: string): number {
  return list[position]?.n === name ? position : list.findIndex(({ n }) => n === name)
}

/** Takes a change back, wherever its entry has moved since. If the entry has been deleted, nothing changes. */
export function withoutChange<T extends Entry>(
  list: readonly T[],
  { position, before, after }: EntryChange<T>,
): T[] {
  const at = indexOfEntry(list, position, after.n)
  if (at < 0) return [...list]
  return before ? list.with(at, before) : list.toSpliced(at, 1)
}
