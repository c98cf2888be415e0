import {
  listOf,
  maybeNumberOf,
  recordOf,
  type StoredRecord,
  textOf,
  textsOf,
} from '../../core/base/stored.ts'
import { capitalize } from '../../core/time/dates.ts'

/**
 * The coach's own categories and materials, besides the built-in ones. Each edit below may run twice, and on lists that
 * another device has changed meanwhile.
 */
export interface OwnLists {
  readonly cats: readonly string[]
  /** The coach's own subcategories, by category, which may be a built-in one. */
  readonly subs: ReadonlyMap<string, readonly string[]>
  /** The materials for field exercises, and those for physical ones. */
  readonly mats: readonly OwnMaterial[]
  readonly matsF: readonly OwnMaterial[]
}

export interface OwnMaterial {
  readonly name: string
  /** Not used: kept as it is stored. */
  readonly e: string
  /** The index of its group in the picker. */
  readonly g?: number
}

export type MaterialList = 'mats' | 'matsF'
export type ListsEdit = (lists: OwnLists) => OwnLists

export function readOwnLists(stored: StoredRecord): OwnLists {
  return {
    cats: textsOf(stored.cats),
    subs: new Map(Object.entries(recordOf(stored.subs)).map(([category, subs]) => [category, textsOf(subs)])),
    mats: listOf(stored.mats).flatMap(readMaterial),
    matsF: listOf(stored.matsF).flatMap(readMaterial),
  }
}

/** The fields of the document that an edit changes, as they are stored. */
export function editedFields(stored: StoredRecord, edit: ListsEdit): StoredRecord {
  const before = readOwnLists(stored)
  const { cats, subs, mats, matsF } = edit(before)
  return {
    ...(cats !== before.cats && { cats }),
    ...(subs !== before.subs && { subs: Object.fromEntries(subs) }),
    ...(mats !== before.mats && { mats }),
    ...(matsF !== before.matsF && { matsF }),
  }
}

/** A typed name as it is kept: single spaces, a capital first. */
export function capitaliseFirst(typed: string): string {
  return capitalize(typed.trim().replace(/\s+/g, ' '))
}

/** The name as the list spells it, whatever the case. */
export function findName(names: readonly string[], name: string): string | undefined {
  return names.find(other => other.toLowerCase() === name.toLowerCase())
}

export function withCategory(lists: OwnLists, name: string): OwnLists {
  return findName(lists.cats, name) ? lists : { ...lists, cats: [...lists.cats, name] }
}

export function withoutCategory(lists: OwnLists, name: string): OwnLists {
  return { ...withSubs(lists, name, []), cats: lists.cats.filter(other => other !== name) }
}

export function withSubcategory(lists: OwnLists, category: string, name: string): OwnLists {
  const subs = lists.subs.get(category) ?? []
  return findName(subs, name) ? lists : withSubs(lists, category, [...subs, name])
}

export function withoutSubcategory(lists: OwnLists, category: string, name: string): OwnLists {
  return withSubs(lists, category, lists.subs.get(category)?.filter(other => other !== name) ?? [])
}

/** Adds a material. One that the list already has is only moved to `group`, if that is given. */
export function withMaterial(lists: OwnLists, list: MaterialList, name: string, group?: number): OwnLists {
  const existing = findName(
    lists[list].map(material => material.name),
    name,
  )
  if (!existing) return { ...lists, [list]: [...lists[list], ownMaterial(name, group)] }
  return group === undefined ? lists : withEditedMaterial(lists, list, existing, existing, group)
}

export function withEditedMaterial(
  lists: OwnLists,
  list: MaterialList,
  oldName: string,
  name: string,
  group?: number,
): OwnLists {
  const old = lists[list].find(material => material.name === oldName)
  if (!old || (name === oldName && group === old.g)) return lists
  // Another device may have added a material with the new name meanwhile: the renamed one replaces it.
  const others = lists[list].filter(material => material === old || material.name !== name)
  return {
    ...lists,
    [list]: others.map(material => (material === old ? ownMaterial(name, group) : material)),
  }
}

export function withoutMaterial(lists: OwnLists, list: MaterialList, name: string): OwnLists {
  return { ...lists, [list]: lists[list].filter(material => material.name !== name) }
}

function withSubs(lists: OwnLists, category: string, names: readonly string[]): OwnLists {
  const subs = new Map(lists.subs)
  if (names.length) subs.set(category, names)
  else subs.delete(category)
  return { ...lists, subs }
}

function ownMaterial(name: string, g: number | undefined): OwnMaterial {
  return { name, e: '', ...(g !== undefined && { g }) }
}

/** Earlier versions stored only a material's name, as a text. */
function readMaterial(stored: unknown): OwnMaterial[] {
  const { name = stored, e, g } = recordOf(stored)
  return textOf(name) ? [{ ...ownMaterial(textOf(name), maybeNumberOf(g)), e: textOf(e) }] : []
}
