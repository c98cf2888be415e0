import { deepClone, makeId } from '../../model/records.ts'
import type { BoardItem } from '../../model/types.ts'

/** Copies of items, and which copy belongs to which original. */
export interface Copies {
  items: BoardItem[]
  /** From an original's id to its copy's. */
  ids: ReadonlyMap<string, string>
}

/**
 * Copies with ids and groups of their own, unlocked, and tied to one another where their originals were. Without its
 * zone, a zone's measure is not copied.
 */
export function copyItems(originals: readonly BoardItem[]): Copies {
  const ids = new Map(originals.map(({ id }) => [id, makeId()]))
  const groupOf = renamed('g')
  const items = withoutOrphanedMeasures(originals).map(original => {
    const { lock, ...copy } = deepClone(original)
    copy.id = ids.get(original.id)!
    if (copy.grp) copy.grp = groupOf(copy.grp)
    if (copy.t === 'meas' && copy.z) copy.z = ids.get(copy.z)!
    if (copy.t === 'line')
      for (const end of ['a1', 'a2'] as const) {
        const ref = copy[end]
        const id = ref && ids.get(ref.id)
        if (id) copy[end] = { ...ref, id }
        else delete copy[end]
      }
    return copy as BoardItem
  })
  return { items, ids }
}

/** The items, except for measures whose zone is not among them. */
export function withoutOrphanedMeasures(items: readonly BoardItem[]): BoardItem[] {
  const zones = new Set(items.map(({ id }) => id))
  return items.filter(item => item.t !== 'meas' || !item.z || zones.has(item.z))
}

/** Returns a function that replaces names by new ones: always the same new name for the same old one. */
export function renamed(prefix: string): (name: string) => string {
  const names = new Map<string, string>()
  return name => {
    const newName = names.get(name) ?? prefix + makeId()
    names.set(name, newName)
    return newName
  }
}
