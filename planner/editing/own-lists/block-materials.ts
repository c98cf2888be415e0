import type { Block, BlockMaterial } from '../../core/blocks/block.ts'
import { materialKey } from '../../core/blocks/materials.ts'

export function unitsOf(block: Block, name: string): number {
  const material = materialOf(block, name)
  return material ? (material.n ?? 1) : 0
}

/** Sets a material's number of units to `n`: the first unit adds the material to the block, and 0 removes it. */
export function withUnits(block: Block, name: string, n: number): Block {
  const material = materialOf(block, name)
  if (n === unitsOf(block, name)) return block
  if (!material) return n > 0 ? { ...block, mats: [...block.mats, { name, e: '', n }] } : block
  const counted = n > 0 ? [{ ...material, n }] : []
  return { ...block, mats: block.mats.flatMap(other => (other === material ? counted : [other])) }
}

export function addUnits(block: Block, name: string, step: number): Block {
  return withUnits(block, name, unitsOf(block, name) + step)
}

/** Renames a material of the block. If the block already has one with the new name, their units are added up. */
export function renameMaterial(block: Block, oldName: string, name: string): Block {
  const old = block.mats.find(material => material.name === oldName)
  if (!old) return block
  const twin = materialOf(block, name)
  if (twin && twin !== old) return addUnits(withUnits(block, oldName, 0), name, old.n ?? 1)
  return { ...block, mats: block.mats.map(material => (material === old ? { ...old, name } : material)) }
}

function materialOf({ mats }: Block, name: string): BlockMaterial | undefined {
  const key = materialKey(name)
  return mats.find(material => materialKey(material.name) === key)
}
