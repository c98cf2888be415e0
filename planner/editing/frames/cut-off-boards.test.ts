import { expect, test } from 'vitest'
import { withCutOff } from './cut-off-boards.ts'

/** Boards by their slots, each written at some time. */
const entries = (boards: Record<number, number>) =>
  Object.entries(boards).map(([n, updated]) => ({ n: Number(n), board: { id: 'b', updated } }))

test.each([
  ['where it was', { 0: 1 }, { 0: 1 }, [], { 0: 1 }, []],
  ['beside a photo that has taken its place', { 0: 1 }, {}, [0], { 1: 1 }, [0]],
  ['beside a newer board', { 0: 1 }, { 0: 2 }, [], { 0: 2, 1: 1 }, []],
  ['over a photo, without room', { 1: 1 }, { 0: 2 }, [1], { 0: 2, 1: 1 }, [1]],
  ['over a newer board, without room', { 0: 1, 1: 1 }, { 0: 1, 1: 2 }, [], { 0: 1, 1: 1 }, [1]],
])('a board that was cut off opens %s', (_, drawn, stored, fotos, shown, photos) => {
  const bridge = { list: entries(stored), fotos, cur: 1, max: 2, phases: [], onSave: async () => undefined }
  const init = withCutOff(bridge, { cur: 0, fases: entries(drawn) })
  expect(init.fases).toHaveLength(Object.keys(shown).length)
  expect(init.fases).toEqual(expect.arrayContaining(entries(shown)))
  expect(new Set(init.fotos as number[])).toEqual(new Set(photos))
})

test('in a complex exercise there is always room, and the board that was open opens', () => {
  const list = entries({ 0: 1, 1: 2, 2: 1, 3: 1 })
  const bridge = { list, fotos: [], cur: 0, max: 4, phases: ['a', 'b', 'c'], onSave: async () => undefined }
  const work = { cur: 2, phases: ['b', 'a'], fases: entries({ 2: 1 }) }
  expect(withCutOff(bridge, work)).toMatchObject({
    cur: 4,
    fases: [...entries({ 4: 1 }), ...list],
    fotos: [],
  })
})
