import { describe, expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import {
  addPhase,
  asComplex,
  asNormal,
  phaseAsBlock,
  slotAsBlock,
  slotFinder,
  withoutPicture,
  withPicture,
} from './phases.ts'
import { aBlock, aPhase, editing } from './test-blocks.ts'

const board = { v: 1, board: { id: 'x' } } as const

describe('an exercise made complex, then normal again', () => {
  test.each<[string, Partial<Block>, Block['ph'], Block['ph']?]>([
    [
      'the second picture’s phase gets the description, then loses it',
      { text: 'Uno', dmode: 'steps', note: '', ph: [aPhase('a', { img: 'foto' })] },
      [aPhase('a', { img: 'foto', text: 'Uno', dmode: 'steps', note: '' })],
      [aPhase('a', { img: 'foto' })],
    ],
    [
      'phases with words of their own keep them',
      { text: 'Uno', ph: [aPhase('a', { board }), aPhase('b', { note: 'Nota' })] },
      [aPhase('a', { board }), aPhase('b', { note: 'Nota' })],
    ],
    [
      'phases keep their words even if one of them only repeats the description',
      { text: 'Uno', ph: [aPhase('a', { board, text: 'Uno' }), aPhase('b', { text: 'Dos' })] },
      [aPhase('a', { board, text: 'Uno' }), aPhase('b', { text: 'Dos' })],
    ],
    ['empty phases are deleted', { text: 'Uno', ph: [aPhase('a', { text: ' ' })] }, undefined],
  ])('%s', (_, fields, ph, normal = ph) => {
    const { ph: _before, ...rest } = aBlock(fields)
    const complex = asComplex(aBlock(fields))
    expect(complex).toStrictEqual({ ...rest, cx: true, ...(ph && { ph }) })
    expect(asNormal(complex)).toStrictEqual({ ...rest, ...(normal && { ph: normal }) })
  })
})

test('only the first phase that is added gets the description, and a fourth is refused', () => {
  const block = ['a', 'b', 'c', 'd']
    .map(id => aPhase(id))
    .reduce(addPhase, aBlock({ cx: true, text: 'Uno', note: 'Nota' }))
  expect(block.ph).toStrictEqual([aPhase('a', { text: 'Uno', note: 'Nota' }), aPhase('b'), aPhase('c')])
  expect(block.text).toBe('Uno')
})

test.each([
  ['all phases have stayed', 'ab', 'ab', [0, 2, 3], [0, 2, 3]],
  ['an earlier phase was removed', 'abc', 'bc', [0, 2], [0, 1]],
  ['their own phase was removed, or is new', 'ab', 'b', [1, 3], [2, 3]],
  ['another device has added a phase', 'a', 'ax', [2], [3]],
  ['another device has replaced all phases', 'a', 'xyz', [1], [4]],
])('pictures find their slots again, or get new ones, when %s', (_, were, are, slots, now) => {
  expect(slots.map(slotFinder([...were], [...are]))).toEqual(now)
})

test('a phase is edited as if it were the Block; of the Block itself, only the name changes', () => {
  const first = aBlock({ img: 'base', board, note: 'Suya', ph: [aPhase('a'), aPhase('b', { text: 'Dos' })] })
  const editor = editing(first)
  phaseAsBlock(editor.set, 'gone')(view => ({ ...view, name: 'Otro' }))
  expect(editor.block).toBe(first)

  phaseAsBlock(editor.set, 'b')(view => ({ ...view, text: `${view.text}.`, name: 'Rondo', gk: 9 }))
  expect(editor.block).toStrictEqual({
    ...first,
    name: 'Rondo',
    ph: [aPhase('a'), aPhase('b', { text: 'Dos.' })],
  })
})

test('a board that replaces a sheet leaves nothing of it', () => {
  const exercise = aBlock({ img: 'sheet', lam: '{}', imgD: 'card' })
  expect(withPicture(exercise, { img: 'drawn', board })).toStrictEqual(aBlock({ img: 'drawn', board }))
})

describe('the second picture of a normal exercise', () => {
  test('creates its phase, without the first picture’s board', () => {
    const editor = editing(aBlock({ img: 'base', board }))
    slotAsBlock(editor.set, editor.block, 1)(slot => withPicture(slot, { img: 'foto' }))
    expect(editor.block).toMatchObject({ img: 'base', board })
    expect(editor.block.ph).toStrictEqual([aPhase(expect.any(String), { img: 'foto' })])
  })

  test.each([
    ['its phase is deleted, too', [aPhase('a', { img: 'i', board })], undefined],
    ['a phase with words stays', [aPhase('a', { img: 'i', text: 'Uno' })], [aPhase('a', { text: 'Uno' })]],
    ['a phase stays if more follow', [aPhase('a', { img: 'i' }), aPhase('b')], [aPhase('a'), aPhase('b')]],
  ])('when removed, %s', (_, ph, left) => {
    const editor = editing(aBlock({ ph }))
    slotAsBlock(editor.set, editor.block, 1)(withoutPicture)
    expect(editor.block.ph).toStrictEqual(left)
  })
})
