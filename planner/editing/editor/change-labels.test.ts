import { expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, aPhase } from '../widgets/test-blocks.ts'
import { exerciseChangeLabel } from './change-labels.ts'

const cones = (n: number) => [{ name: 'Conos', e: '', n }]

test.each<[Partial<Block>, Partial<Block>, string]>([
  [{}, { type: 'calma', name: '' }, '«Ejercicio»: cambio de tipo'],
  [{}, { name: 'Otro', dur: 5 }, 'Nombre del ejercicio'],
  [{ dur: 10 }, { dur: 20, cats: ['Pies'] }, 'Minutos de «Rondo»: 10 → 20'],
  [{}, { mats: cones(1) }, 'Añadido material en «Rondo»'],
  [{ mats: cones(1) }, { mats: [] }, 'Quitado material de «Rondo»'],
  [{ mats: cones(1) }, { mats: cones(2) }, 'Materiales de «Rondo»'],
  [{}, { cx: true, ph: [aPhase('f')] }, '«Rondo»: complejo'],
  [{ ph: [aPhase('f')] }, { ph: undefined }, 'Quitada una fase de «Rondo»'],
  [{ ph: [aPhase('f')] }, { ph: [aPhase('f', { text: 'Uno' })] }, 'Fases de «Rondo»'],
  [{ img: 'data:image/png' }, { img: '' }, 'Quitada la imagen de «Rondo»'],
  [{}, { note: '' }, 'Descripción de «Rondo»'],
  [{ name: ' Circuito de blocajes con caída' }, { ser: 3 }, 'Cambio en «Circuito de blocajes co…»'],
])('%j changed by %j: %s', (fields, change, label) => {
  const before = aBlock({ name: 'Rondo', ...fields })
  expect(exerciseChangeLabel(before, { ...before, ...change })).toBe(label)
})
