import { sameJson } from '../base/same-json.ts'
import { isRecord } from '../base/stored.ts'

/**
 * Everything that is edited on a screen is written as a change: the difference between what the user saw (`seen`) and made
 * of it (`made`) is applied to what is `stored` by then, which another device may have changed since. If both have changed
 * the same field, the change that is written last stands.
 */

interface Entry {
  readonly id: string
}

/** Applies the changes from `seen` to `made` to a stored list of entries with ids. */
export function mergeEntries<T extends Entry>(
  stored: readonly T[],
  seen: readonly T[],
  made: readonly T[],
  withEntry: Merge<T> = mergeFields,
): T[] {
  return merged(withIds(stored), withIds(seen), withIds(made), withEntry)
}

/** The same for the fields of a single record, and for the lists in them. */
export function mergeFields<T extends object>(stored: T, seen: T, made: T): T {
  const changed = changedFields(seen, made).map(field => {
    return [field, withValue(stored[field], seen[field], made[field])]
  })
  return { ...stored, ...Object.fromEntries(changed) }
}

/** The same for any list: entries without ids are recognised by their content, edited ones by the part that is unchanged. */
export function mergeLists<T>(stored: readonly T[], seen: readonly T[], made: readonly T[]): T[] {
  if (sameJson(stored, seen)) return [...made]
  if ([...stored, ...seen, ...made].every(hasId))
    return mergeEntries(stored as never, seen as never, made as never) as T[]
  const [was, is] = [keyedBySeen(seen, seen), keyedBySeen(made, seen, isAlike)]
  // An entry that was renamed here may already be stored under its new name.
  const isRenamed: IsSame = (entry, _, place) => hasSameName(entry, is.get(place))
  const there = keyedBySeen(stored, seen, isRenamed, isStoredVersionOf)
  const countsAsNew = (key: unknown, entry: T) => {
    // An entry that another device removed and this one changed comes back.
    if (!there.has(key)) return is.has(key) && !sameJson(is.get(key), entry)
    // A nameless entry that this device removed and another one changed stays: it may be a new one in the same place.
    return !is.has(key) && !nameOf(there.get(key)) && !sameJson(there.get(key), entry)
  }
  for (const [key, entry] of was) if (countsAsNew(key, entry)) was.delete(key)
  return merged(there, was, is, withFieldsOrWhole)
}

/** The same for a text of several lines. Of a line that both have changed, both versions stay. */
export function mergeLines(stored: string, seen: string, made: string): string {
  const [there, was, is] = [stored, seen, made].map(text => (text ? text.split('\n') : []))
  return mergeLists(there!, was!, is!).join('\n')
}

/**
 * `seen`, to be passed to `mergeEntries`, without the entries that were changed on this device but deleted by another: they
 * then count as new, and survive the deletion.
 */
export function stillSeen<T extends Entry>(
  seen: readonly T[],
  stored: readonly T[],
  made: readonly T[],
): T[] {
  const [there, own] = [withIds(stored), withIds(made)]
  return seen.filter(entry => there.has(entry.id) || sameJson(entry, own.get(entry.id)))
}

/** Both lists with no more than `mergeEntries` needs: no unchanged entries, and of changed ones only the changed fields. */
export function onlyChanges<T extends Entry>(seen: readonly T[], made: readonly T[]) {
  const short = (entries: readonly T[], others: Map<unknown, T>) =>
    entries.flatMap(entry => {
      const other = others.get(entry.id)
      if (!other) return [entry]
      const changed = changedFields(entry, other)
      return changed.length ? [only(['id', ...changed], entry) as T] : []
    })
  return { seen: short(seen, withIds(made)), made: short(made, withIds(seen)) }
}

type Merge<T> = (stored: T, seen: T, made: T) => T

/** Entries by a key that identifies them, in their order. */
type Keyed<T> = Map<unknown, T>

/** Merges by key. The entries have this device's order if the user has moved any of them, else the stored order. */
function merged<T>(stored: Keyed<T>, seen: Keyed<T>, made: Keyed<T>, withEntry: Merge<T>): T[] {
  const isMoved = !sameJson(...commonKeys(seen, made))
  const order = isMoved ? woven([...made.keys()], stored) : woven([...stored.keys()], made)
  return order.flatMap(key => {
    const [there, was, is] = [stored.get(key), seen.get(key), made.get(key)]
    if (there === undefined) return was === undefined && is !== undefined ? [is] : []
    if (was === undefined) return [there]
    return is === undefined ? [] : [withEntry(there, was, is)]
  })
}

function withFieldsOrWhole<T>(stored: T, seen: T, made: T): T {
  return isRecord(stored) && isRecord(seen) && isRecord(made) ? mergeFields(stored, seen, made) : made
}

/** The keys that both have, in the order of each. */
function commonKeys(one: Keyed<unknown>, other: Keyed<unknown>): [unknown[], unknown[]] {
  return [[...one.keys()].filter(key => other.has(key)), [...other.keys()].filter(key => one.has(key))]
}

/** Adds the keys that only `other` has, each in front of the key that follows it in `other`. */
function woven(keys: unknown[], other: Keyed<unknown>): unknown[] {
  const known = new Set(keys)
  let next = keys.length
  for (const key of [...other.keys()].reverse()) {
    if (known.has(key)) next = keys.indexOf(key)
    else keys.splice(next, 0, key)
  }
  return keys
}

function withIds<T extends Entry>(entries: readonly T[]): Keyed<T> {
  return new Map(entries.map(entry => [entry.id, entry]))
}

/** Whether `entry`, at the index `at` of its list, is the same one as `seen`, which had the index `place`. */
type IsSame = (entry: unknown, seen: unknown, place: number, at: number) => boolean

/**
 * Gives each entry a key: its index in `seen`, or its content if it wasn't seen. Entries that are still the same are looked
 * for first, then those with the same name, then edited ones.
 */
function keyedBySeen<T>(entries: readonly T[], seen: readonly T[], ...isEdited: IsSame[]): Keyed<T> {
  const places = new Map(seen.map((entry, place) => [place, entry]))
  const take = (entry: T, at: number, isSame: IsSame) => {
    const [place] = [...places].find(([was, other]) => isSame(entry, other, was, at)) ?? []
    if (place !== undefined) places.delete(place)
    return place
  }
  const keys: (number | undefined)[] = []
  for (const isSame of [sameJson, hasSameName, ...isEdited])
    for (const [at, entry] of entries.entries()) keys[at] ??= take(entry, at, isSame)
  const others = new Map<string, number>()
  return new Map<unknown, T>(
    entries.map((entry, at) => {
      if (keys[at] !== undefined) return [keys[at], entry]
      // Equal entries get different numbers, so that none replaces another.
      const text = JSON.stringify(entry)
      others.set(text, (others.get(text) ?? 0) + 1)
      return [`${others.get(text)} ${text}`, entry]
    }),
  )
}

/** Whether one may be an edited version of the other: most of their fields are the same. */
function isAlike(one: unknown, other: unknown): boolean {
  if (!isRecord(one) || !isRecord(other)) return false
  const fields = Object.keys({ ...one, ...other })
  return changedFields(one, other).length * 2 < fields.length
}

/**
 * The same for a stored entry. With another name it may be a different entry: it only counts as renamed if it still has the
 * same index, and most of its fields that aren't empty are the same.
 */
function isStoredVersionOf(one: unknown, other: unknown, place: number, at: number): boolean {
  if (!nameOf(one) || !nameOf(other)) return isAlike(one, other)
  const filled = (entry: unknown) =>
    Object.fromEntries(Object.entries(entry as object).filter(([, value]) => value))
  return place === at && isAlike(filled(one), filled(other))
}

function hasSameName(one: unknown, other: unknown): boolean {
  return !!nameOf(one) && nameOf(one) === nameOf(other)
}

function nameOf(entry: unknown): string {
  return isRecord(entry) && typeof entry.n === 'string' ? entry.n : ''
}

function withValue(stored: unknown, seen: unknown, made: unknown): unknown {
  const lists = [stored, seen, made].map(value => value ?? [])
  if (!lists.every(Array.isArray)) return made
  const list = mergeLists(...(lists as [unknown[], unknown[], unknown[]]))
  return list.length || made ? list : undefined
}

function hasId(entry: unknown): boolean {
  return isRecord(entry) && typeof entry.id === 'string'
}

export function changedFields<T extends object>(seen: T, made: T): (keyof T)[] {
  const fields = Object.keys({ ...seen, ...made }) as (keyof T)[]
  return fields.filter(field => !sameJson(seen[field], made[field]))
}

function only<T extends object>(fields: readonly (keyof T)[], record: T): Partial<T> {
  return Object.fromEntries(fields.map(field => [field, record[field]])) as Partial<T>
}
