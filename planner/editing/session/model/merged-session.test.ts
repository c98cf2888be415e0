import { expect, test } from 'vitest'
import { newBlock } from '../../../core/blocks/block.ts'
import { newPhase } from '../../widgets/phases.ts'
import { mergedSession } from './merged-session.ts'
import { emptySession } from './session-state.ts'

test('an exercise that was recovered while its session could not be read replaces the stored one', () => {
  const session = (...texts: string[]) => ({
    ...emptySession(),
    blocks: texts.map((text, at) => ({ ...newBlock('principal', 10), id: `b${at}`, text })),
  })
  const merged = mergedSession(session('Uno', 'Dos'), session(), session('De Marta'))
  expect(merged.blocks.map(({ text }) => text)).toEqual(['De Marta', 'Dos'])
})

test('an exercise deleted on another device stays deleted if only its picture was repainted here', () => {
  const exercise = { ...newBlock('principal', 10), board: { v: 1, board: { items: [] } } as const }
  const session = (...pictures: string[]) => ({
    ...emptySession(),
    blocks: pictures.map(img => ({ ...exercise, img })),
  })
  expect(mergedSession(session(), session('a'), session('a again')).blocks).toEqual([])
})

test('of exercises and phases deleted on another device, only those that were changed here stay', () => {
  const session = (phases: Record<string, string>, ...others: string[]) => {
    const ph = Object.entries(phases).map(([id, text]) => ({ ...newPhase(id), text }))
    const blocks = others.map(id => ({ ...newBlock('principal', 10), id }))
    return {
      ...emptySession(),
      blocks: [{ ...newBlock('principal', 10), id: 'complex', cx: true as const, ph }, ...blocks],
    }
  }
  const seen = session({ a: 'Uno', b: 'Dos', c: 'Tres' }, 'other')
  const made = session({ a: 'Uno', b: 'Dos, de Marta', c: 'Tres' }, 'other')
  const [complex, ...others] = mergedSession(session({ c: 'Tres' }), seen, made).blocks
  expect(complex!.ph!.map(({ text }) => text)).toEqual(['Dos, de Marta', 'Tres'])
  expect(others).toEqual([])
})
