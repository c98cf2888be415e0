import { expect, test } from 'vitest'
import { newBlock } from '../../../core/blocks/block.ts'
import { mergedSession } from './merged-session.ts'
import { emptySession } from './session-state.ts'

test('work that was recovered over a session that could not be read outlasts what is stored of it', () => {
  const session = (...texts: string[]) => ({
    ...emptySession(),
    blocks: texts.map((text, at) => ({ ...newBlock('principal', 10), id: `b${at}`, text })),
  })
  const merged = mergedSession(session('Uno', 'Dos'), session(), session('De Marta'))
  expect(merged.blocks.map(({ text }) => text)).toEqual(['De Marta', 'Dos'])
})
