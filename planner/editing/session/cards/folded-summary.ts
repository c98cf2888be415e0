import type { Block } from '../../../core/blocks/block.ts'
import { topCategories } from '../../../core/blocks/catalogues.ts'

/** The text below the name on a folded card. */
export function foldedSummary(block: Block): string {
  return block.type === 'fisico' ? physicalSummary(block) : topCategories(block.cats).join(', ')
}

/** "3 × 10 por lado · Mancuernas ×2" */
function physicalSummary({ ser = 0, rep = 0, por, mats }: Block): string {
  const series = ser || rep ? `${ser} × ${rep}${por ? ` por ${por}` : ''}` : ''
  const materials = mats.map(({ name, n = 1 }) => (n > 1 ? `${name} ×${n}` : name)).join(', ')
  return [series, materials].filter(Boolean).join(' · ')
}
