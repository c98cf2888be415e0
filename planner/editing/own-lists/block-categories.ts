import type { Block } from '../../core/blocks/block.ts'
import {
  bodyZones,
  categorySeparator,
  exerciseCategories,
  exerciseSubcategories,
  physicalCategories,
} from '../../core/blocks/catalogues.ts'
import type { OwnLists } from './own-lists.ts'

/** The categories on offer for a Block, each with its subcategories; the coach's own follow the built-in ones. */
export function offeredCategories({ type }: Block, own: OwnLists): Map<string, readonly string[]> {
  if (type === 'fisico') return new Map(physicalCategories.map(category => [category, bodyZones]))
  const subsOf = (category: string) =>
    new Set([...(exerciseSubcategories.get(category) ?? []), ...(own.subs.get(category) ?? [])])
  return new Map([...exerciseCategories, ...own.cats].map(category => [category, [...subsOf(category)]]))
}

/** Adds the Block's categories that aren't on offer: the coach has deleted them since, or they belong to another type. */
export function withTicked(
  offered: ReadonlyMap<string, readonly string[]>,
  cats: Block['cats'],
): Map<string, readonly string[]> {
  const all = new Map(offered)
  for (const [category, sub] of cats.map(entry => entry.split(categorySeparator))) {
    const subs = all.get(category!) ?? []
    all.set(category!, sub === undefined || subs.includes(sub) ? subs : [...subs, sub])
  }
  return all
}

/** The Block's categories that aren't on offer. */
export function notOffered(offered: ReadonlyMap<string, readonly string[]>, { cats }: Block): string[] {
  return cats.filter(entry => {
    const [category, sub] = entry.split(categorySeparator)
    const subs = offered.get(category!)
    return !subs || (sub !== undefined && !subs.includes(sub))
  })
}

/** How a Block names a category, or a subcategory of it. */
export function categoryEntry(category: string, sub?: string): string {
  return sub === undefined ? category : category + categorySeparator + sub
}

export function tickedSubcategories({ cats }: Block, category: string): string[] {
  return cats.filter(entry => entry.startsWith(category + categorySeparator))
}

/** Ticking a subcategory also ticks its category. */
export function tick(block: Block, category: string, sub?: string): Block {
  return { ...block, cats: [...new Set([...block.cats, category, categoryEntry(category, sub)])] }
}

/** Unticking a category also unticks its subcategories. If nothing was ticked, the Block stays the same object. */
export function untick(block: Block, category: string, sub?: string): Block {
  const gone = [
    categoryEntry(category, sub),
    ...(sub === undefined ? tickedSubcategories(block, category) : []),
  ]
  const cats = block.cats.filter(entry => !gone.includes(entry))
  return cats.length === block.cats.length ? block : { ...block, cats }
}

export function toggleCategory(block: Block, category: string, sub?: string): Block {
  return (block.cats.includes(categoryEntry(category, sub)) ? untick : tick)(block, category, sub)
}
