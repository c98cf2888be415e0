import type { BlockType } from '../../core/blocks/catalogues.ts'
import {
  defaultPhysicalMaterials,
  fieldMaterialGroups,
  fieldMaterials,
  physicalMaterialGroups,
  physicalMaterials,
} from '../../core/blocks/materials.ts'
import { usualMaterials } from '../../core/lists/ui-options.ts'
import type { MaterialList, OwnLists, OwnMaterial } from './own-lists.ts'

/** The materials that a coach can choose from, for a type of block. */
export interface MaterialOffer {
  /** Which of the coach's own lists is for this type. */
  readonly list: MaterialList
  readonly own: readonly OwnMaterial[]
  readonly groups: readonly string[]
  /** All materials: those of the catalogue, then the coach's own. */
  readonly names: readonly string[]
  /** Offered first to a coach who has no usual materials yet. */
  readonly basics: readonly string[]
  /** A section for each group, then one for the coach's own materials. */
  readonly sections: readonly MaterialSection[]
}

export interface MaterialSection {
  readonly key: string
  readonly title: string
  readonly names: readonly string[]
}

export const OWN_SECTION = 'own'

const basicMaterials = ['Conos', 'Aros', 'Balones', 'Vallas', 'Pica vertical', 'Escalera de coordinación']

const FIELD = {
  list: 'mats',
  catalogue: fieldMaterials,
  groups: fieldMaterialGroups,
  basics: basicMaterials,
} as const
const PHYSICAL = {
  list: 'matsF',
  catalogue: physicalMaterials,
  groups: physicalMaterialGroups,
  basics: defaultPhysicalMaterials,
} as const

export function materialOffer(type: BlockType, lists: OwnLists): MaterialOffer {
  const { list, catalogue, groups, basics } = type === 'fisico' ? PHYSICAL : FIELD
  const own = lists[list]
  const all = [...catalogue, ...own.map(({ name, g }) => ({ name, group: g }))]
  const sections = [
    ...groups.map((title, group) => ({
      key: title,
      title,
      names: namesOf(all.filter(material => material.group === group)),
    })),
    { key: OWN_SECTION, title: 'Tus materiales', names: namesOf(own) },
  ]
  return { list, own, groups, names: namesOf(all), basics, sections }
}

export function firstSection({ names, basics }: MaterialOffer): MaterialSection {
  const usual = usualMaterials(names)
  const section = usual.length
    ? { title: 'Tus habituales', names: usual }
    : { title: 'Básicos', names: basics }
  return { key: 'first', ...section }
}

function namesOf(materials: readonly { readonly name: string }[]): string[] {
  return [...new Set(materials.map(({ name }) => name))]
}
