import { stableJson } from '../base/stable-json.ts'

interface Entry {
  readonly id: string
}

/**
 * Does to a stored list what somebody did to the list that he saw: by now another device may have changed it. Of an
 * entry only those fields are taken over that he changed.
 */
export function withChanges<T extends Entry>(
  stored: readonly T[],
  seen: readonly T[],
  made: readonly T[],
  withEntry: (stored: T, before: T, after: T) => T = withFields,
): T[] {
  const before = byId(seen)
  const after = byId(made)
  const left = stored.flatMap(entry => {
    const [was, is] = [before.get(entry.id), after.get(entry.id)]
    if (!was) return [entry]
    return is ? [withEntry(entry, was, is)] : []
  })
  const there = byId(stored)
  return [...left, ...made.filter(({ id }) => !before.has(id) && !there.has(id))]
}

/** The same for the fields of a single record. */
export function withFields<T extends object>(stored: T, before: T, after: T): T {
  return { ...stored, ...only(changedFields(before, after), after) }
}

/** Enough of both lists for `withChanges`: of an entry that was changed, only the fields that were. */
export function onlyChanges<T extends Entry>(seen: readonly T[], made: readonly T[]) {
  const short = (entries: readonly T[], others: Map<string, T>) =>
    entries.flatMap(entry => {
      const other = others.get(entry.id)
      if (!other) return [entry]
      const changed = changedFields(entry, other)
      return changed.length ? [only(['id', ...changed], entry) as T] : []
    })
  return { seen: short(seen, byId(made)), made: short(made, byId(seen)) }
}

function changedFields<T extends object>(before: T, after: T): (keyof T)[] {
  const fields = Object.keys({ ...before, ...after }) as (keyof T)[]
  return fields.filter(field => stableJson(before[field]) !== stableJson(after[field]))
}

function only<T extends object>(fields: readonly (keyof T)[], record: T): Partial<T> {
  return Object.fromEntries(fields.map(field => [field, record[field]])) as Partial<T>
}

function byId<T extends Entry>(entries: readonly T[]): Map<string, T> {
  return new Map(entries.map(entry => [entry.id, entry]))
}
