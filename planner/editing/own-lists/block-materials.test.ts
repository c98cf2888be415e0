import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock } from '../widgets/test-blocks.ts'
import { addUnits, renameMaterial } from './block-materials.ts'

const mats = [
  { name: 'Picas verticales', e: '' },
  { name: 'Trineo', e: '', n: 3 },
]

test.each<[string, (block: Block) => Block, string]>([
  ['adding a material', block => addUnits(block, 'Aros', 1), 'Picas verticales 1, Trineo 3, Aros 1'],
  [
    'adding a unit of a material that the block lists under its old name',
    block => addUnits(block, 'Pica vertical', 1),
    'Picas verticales 2, Trineo 3',
  ],
  ['taking the last unit', block => addUnits(block, 'Pica vertical', -1), 'Trineo 3'],
  ['taking a missing unit', block => addUnits(block, 'Aros', -1), 'Picas verticales 1, Trineo 3'],
  ['renaming a material', block => renameMaterial(block, 'Trineo', 'Carro'), 'Picas verticales 1, Carro 3'],
  [
    'renaming a material to the name of another one',
    block => renameMaterial(block, 'Trineo', 'Pica vertical'),
    'Picas verticales 4',
  ],
])('%s gives $2', (_, change, listed) => {
  const block = change(aBlock({ mats }))
  expect(block.mats.map(({ name, n = 1 }) => `${name} ${n}`).join(', ')).toBe(listed)
})
