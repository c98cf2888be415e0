import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, aPhase } from '../widgets/test-blocks.ts'
import { fullScreenImages, sheetSections } from './pages.ts'

const ph = [aPhase('a', { img: 'foto' }), aPhase('b')]
const SETUP = 'Disposición inicial'
const NORMAL = [SETUP, 'Descripción del ejercicio']

test.each<[Partial<Block>, string[], string[]]>([
  // A normal exercise without a second board has one page, which needs no name. Pictures of later phases aren't shown.
  [{ ph: [aPhase('a'), aPhase('b', { img: 'foto' })] }, [''], NORMAL],
  // The first phase's picture is the second board.
  [{ ph }, ['Pizarra 1', 'Pizarra 2'], NORMAL],
  // A complex exercise has a page for its initial setup and one for each phase, each with its own text.
  [{ cx: true }, [SETUP], [SETUP]],
  [{ cx: true, ph }, [SETUP, 'Fase 1', 'Fase 2'], ['Fase 2 · Explicación']],
])('a page has the name and the texts of its board or phase, case %#', (fields, pages, texts) => {
  const block = aBlock(fields)
  expect(fullScreenImages(block).map(page => page.name)).toEqual(pages)
  expect(sheetSections(block, pages.length - 1).map(section => section.title)).toEqual([
    ...texts,
    'Repeticiones/Variantes',
    'Participantes',
    'Materiales',
  ])
})
