import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock } from '../widgets/test-blocks.ts'
import { addUnits, renameMaterial } from './block-materials.ts'

const mats = [
  { name: 'Picas verticales', e: '' },
  { name: 'Trineo', e: '', n: 3 },
]

test.each<[string, (block: Block) => Block, string]>([
  ['a first unit', block => addUnits(block, 'Aros', 1), 'Picas verticales 1, Trineo 3, Aros 1'],
  [
    'one more under an old name',
    block => addUnits(block, 'Pica vertical', 1),
    'Picas verticales 2, Trineo 3',
  ],
  ['the last unit taken', block => addUnits(block, 'Pica vertical', -1), 'Trineo 3'],
  ['none to take', block => addUnits(block, 'Aros', -1), 'Picas verticales 1, Trineo 3'],
  ['a new name', block => renameMaterial(block, 'Trineo', 'Carro'), 'Picas verticales 1, Carro 3'],
  ['a name that it has', block => renameMaterial(block, 'Trineo', 'Pica vertical'), 'Picas verticales 4'],
])('%s', (_, change, listed) => {
  const block = change(aBlock({ mats }))
  expect(block.mats.map(({ name, n = 1 }) => `${name} ${n}`).join(', ')).toBe(listed)
})
