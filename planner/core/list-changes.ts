import { stableJson } from './stable-json.ts'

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
): T[] {
  const before = byId(seen)
  const after = byId(made)
  const left = stored.flatMap(entry => {
    const [was, is] = [before.get(entry.id), after.get(entry.id)]
    if (!was) return [entry]
    return is ? [withFields(entry, was, is)] : []
  })
  const there = byId(stored)
  return [...left, ...made.filter(({ id }) => !before.has(id) && !there.has(id))]
}

/** The same for the fields of a single record. */
export function withFields<T extends object>(stored: T, before: T, after: T): T {
  const fields = Object.keys({ ...before, ...after }) as (keyof T)[]
  const changed = fields.filter(field => stableJson(before[field]) !== stableJson(after[field]))
  return { ...stored, ...Object.fromEntries(changed.map(field => [field, after[field]])) }
}

function byId<T extends Entry>(entries: readonly T[]): Map<string, T> {
  return new Map(entries.map(entry => [entry.id, entry]))
}
