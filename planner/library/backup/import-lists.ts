import type { StoredRecord } from '../../core/base/stored.ts'
import { exerciseCategories, exerciseSubcategories } from '../../core/blocks/catalogues.ts'
import { fieldMaterials, physicalMaterials } from '../../core/blocks/materials.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { type OwnLists, readOwnLists } from '../../editing/own-lists/own-lists.ts'
import { editOwnLists } from '../../editing/own-lists/own-lists-store.ts'

/** Adds a file's own categories and materials to the profile's. */
export async function addOwnLists(store: CloudStore, tree: string, lists: StoredRecord): Promise<void> {
  const file = readOwnLists(lists)
  const { cats, subs, mats, matsF } = file
  if (cats.length || subs.size || mats.length || matsF.length)
    await editOwnLists(store, tree, own => joinedLists(own, file))
}

function joinedLists(own: OwnLists, file: OwnLists): OwnLists {
  const subs = [...file.subs].map(
    ([category, names]) =>
      [category, joined(own.subs.get(category) ?? [], names, exerciseSubcategories.get(category))] as const,
  )
  return {
    cats: joined(own.cats, file.cats, exerciseCategories),
    subs: new Map([...own.subs, ...subs.filter(([, names]) => names.length)]),
    mats: joined(own.mats, file.mats, fieldMaterials),
    matsF: joined(own.matsF, file.matsF, physicalMaterials),
  }
}

type Named = string | { readonly name: string }

/** The profile's own entries, then those of the file whose names neither the profile nor the catalogue has. */
function joined<T extends Named>(
  own: readonly T[],
  file: readonly T[],
  catalogue: readonly Named[] = [],
): readonly T[] {
  const added = new Map(file.map(entry => [nameOf(entry), entry]))
  for (const known of ['', ...catalogue, ...own]) added.delete(nameOf(known))
  return [...own, ...added.values()]
}

function nameOf(entry: Named): string {
  return typeof entry === 'string' ? entry : entry.name
}
