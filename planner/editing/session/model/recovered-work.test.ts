import { expect, test } from 'vitest'
import type { Block } from '../../../core/blocks/block.ts'
import { aBlock, aPhase } from '../../widgets/test-blocks.ts'
import { mergeRecoveredWork, recoveredVersions, workToRecover } from './recovered-work.ts'
import { emptySession, type SessionEditorState } from './session-state.ts'

const board = (name: string) => ({ v: 1, board: { name } }) as const
const [one, two] = [aPhase('f1', { text: 'Uno' }), aPhase('f2', { text: 'Dos' })]
const sheet = aBlock({ id: 'sheet', type: 'fisico', lam: '{}', ser: 3 })
const a = aBlock({ id: 'a', text: 'Antes', dur: 10 })
const b = aBlock({ id: 'b', text: 'Antes', board: board('b'), ph: [one, two] })
const clean = { ...emptySession(), cur: 't1', title: 'Lunes', blocks: [sheet, a, b] }
const session = (blocks: readonly Block[], fields: Partial<SessionEditorState> = {}) => {
  return { ...clean, blocks, ...fields }
}
const asKept = (work: object): object => structuredClone(work)
const theirs = { text: 'De otro' }

test.each([
  {
    name: 'one exercise, changed on both devices',
    made: session([sheet, { ...a, dur: 25 }, b], { title: 'Martes' }),
    stored: session([sheet, { ...a, ...theirs, dur: 5, board: board('a') }, b]),
    joined: { title: 'Martes' },
    blocks: [{ id: 'sheet' }, { ...theirs, dur: 25, board: board('a') }, { id: 'b' }],
  },
  {
    name: 'boards, phases and physical exercises',
    made: session([
      { ...sheet, ser: 4 },
      { ...a, board: board('a') },
      { ...b, board: undefined, ph: [one, { ...two, text: 'Sin guardar' }] },
    ]),
    stored: session([{ ...sheet, lam: '{"n":1}' }, a, { ...b, ph: [{ ...one, ...theirs }, two] }]),
    blocks: [
      { ser: 4, lam: '{"n":1}' },
      { board: board('a') },
      { board: undefined, ph: [theirs, { text: 'Sin guardar' }] },
    ],
  },
  {
    name: 'added, moved and removed exercises',
    made: session([b, a, aBlock({ id: 'added' })]),
    stored: session([{ ...sheet, ser: 5 }, a, { ...b, ...theirs }, aBlock({ id: 'theirs' })]),
    blocks: [{ id: 'b', ...theirs }, { id: 'a' }, { id: 'added' }, { id: 'theirs' }],
  },
  {
    name: 'deleted exercises, unless changed here',
    made: session([sheet, { ...a, dur: 25 }, b]),
    stored: session([sheet]),
    blocks: [{ id: 'sheet' }, { id: 'a', dur: 25 }],
  },
])('recovered work is merged with what another device saved: $name', ({ made, stored, joined, blocks }) => {
  const kept = workToRecover({ state: made, clean })
  // As if the page had been killed again before it could read the session.
  const again = workToRecover(recoveredVersions(asKept(kept), 't1'))
  for (const work of [kept, again])
    expect(mergeRecoveredWork(asKept(work), stored).state).toMatchObject({ ...joined, blocks })
})

test('unsaved work that an earlier version of the app has kept is recovered, and deletes nothing', () => {
  const work = session([{ ...a, dur: 25 }, b], { title: 'Martes' })
  const stored = session([sheet, { ...a, ...theirs }, { ...b, ...theirs }, aBlock({ id: 'theirs' })])
  expect(mergeRecoveredWork(asKept(work), stored).state).toMatchObject({
    title: 'Martes',
    blocks: [
      { id: 'sheet' },
      { id: 'a', text: 'Antes', dur: 25 },
      { id: 'b', text: 'Antes' },
      { id: 'theirs' },
    ],
  })
})
