import { expect, test } from 'vitest'
import { withCutOff } from './cut-off-boards.ts'

/** `boards` has the time of each board's last save, by the number of its slot. */
const entries = (boards: Record<number, number>) =>
  Object.entries(boards).map(([n, updated]) => ({ n: Number(n), board: { id: 'b', updated } }))

// Each row: the unsaved boards; the boards and the slots with photos that are stored; those with which the board app opens.
test.each([
  ['in its slot', { 0: 1 }, { 0: 1 }, [], { 0: 1 }, []],
  ['in a free slot if a photo has taken its own', { 0: 1 }, {}, [0], { 1: 1 }, [0]],
  ['in a free slot if a newer board has taken its own', { 0: 1 }, { 0: 2 }, [], { 0: 2, 1: 1 }, []],
  ['in place of a newer photo if no slot is free', { 1: 1 }, { 0: 2 }, [1], { 0: 2, 1: 1 }, [1]],
  ['in place of a newer board if no slot is free', { 0: 1, 1: 1 }, { 0: 1, 1: 2 }, [], { 0: 1, 1: 1 }, [1]],
])('a recovered board opens %s', (_, drawn, stored, fotos, shown, photos) => {
  const bridge = { list: entries(stored), fotos, cur: 1, max: 2, phases: [], onSave: async () => undefined }
  const init = withCutOff(bridge, { cur: 0, fases: entries(drawn) })
  expect(init.fases).toHaveLength(Object.keys(shown).length)
  expect(init.fases).toEqual(expect.arrayContaining(entries(shown)))
  expect(new Set(init.fotos as number[])).toEqual(new Set(photos))
})

test('in a complex exercise a recovered board always finds a free slot, and opens there', () => {
  const list = entries({ 0: 1, 1: 2, 2: 1, 3: 1 })
  const bridge = { list, fotos: [], cur: 0, max: 4, phases: ['a', 'b', 'c'], onSave: async () => undefined }
  // The recovered board belongs to phase `a`. That is in slot 1 now, where another device has drawn a newer board.
  const work = { cur: 2, phases: ['b', 'a'], fases: entries({ 2: 1 }) }
  expect(withCutOff(bridge, work)).toMatchObject({
    cur: 4,
    fases: [...entries({ 4: 1 }), ...list],
    fotos: [],
  })
})
