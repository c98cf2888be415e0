import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, aPhase } from '../widgets/test-blocks.ts'
import { fullScreenImages, sheetSections } from './pages.ts'

const ph = [aPhase('a', { img: 'foto' }), aPhase('b')]
const SETUP = 'Disposición inicial'
const NORMAL = [SETUP, 'Descripción del ejercicio']

test.each<[Partial<Block>, string[], string[]]>([
  [{ ph: [aPhase('a'), aPhase('b', { img: 'foto' })] }, [''], NORMAL],
  [{ ph }, ['Pizarra 1', 'Pizarra 2'], NORMAL],
  [{ cx: true }, [SETUP], [SETUP]],
  [{ cx: true, ph }, [SETUP, 'Fase 1', 'Fase 2'], ['Fase 2 · Explicación']],
])('case %#: the names of the pages, and of the sections on the last page', (fields, pages, texts) => {
  const block = aBlock(fields)
  expect(fullScreenImages(block).map(page => page.name)).toEqual(pages)
  expect(sheetSections(block, pages.length - 1).map(section => section.title)).toEqual([
    ...texts,
    'Repeticiones/Variantes',
    'Participantes',
    'Materiales',
  ])
})
