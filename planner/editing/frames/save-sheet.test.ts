import { expect, test, vi } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, editing } from '../widgets/test-blocks.ts'
import type { SavedSheet } from './figure-frame.tsx'
import { saveSheet, sheetOf } from './save-sheet.ts'

vi.mock('../../core/exercises/compress-image.ts', () => ({
  async compressImage(image: string, side: number, quality: number) {
    if (image === 'broken') throw new Error('not a picture')
    return `${image} ${side} ${quality}`
  },
}))

const sheet = { sheet: { id: 's', vista: 'lado' }, image: 'plain', imageCard: 'card', title: ' Zancada ' }
const stored = { img: 'plain 900 0.8', lam: '{"id":"s","vista":"lado","exercise":"tr a b"}' }

test.each<[Partial<Block>, Partial<SavedSheet>, Partial<Block>]>([
  [{ name: ' ', board: { v: 1, board: {} } }, {}, { ...stored, name: 'Zancada', imgD: 'card 1080 0.82' }],
  [{ name: 'Saltos', imgD: 'old' }, { imageCard: '' }, { ...stored, name: 'Saltos' }],
])('a sheet replaces the drawing of %j, and its title fills an empty name', async (before, saved, after) => {
  const editor = editing(aBlock(before))
  expect(await saveSheet({ ...sheet, ...saved }, 'tr a b', editor.block, editor.set)).toBeUndefined()
  expect(editor.block).toStrictEqual(aBlock(after))
  // In a copy of the exercise, the sheet is to get a new id.
  const idFor = (exercise: string) => sheetOf(editor.block, exercise)?.id
  expect([idFor('tr a b'), idFor('tr copy b')]).toEqual(['s', ''])
})

test('a sheet that was only looked at does not overwrite what another device has drawn', async () => {
  const lam = (vista: string) => `{"id":"s","fecha":"1/3/2026","vista":"${vista}","exercise":"tr other b"}`
  const opened = aBlock({ lam: lam('lado') })
  const there = { ...opened, lam: lam('frente') }
  const save = async (vista: string) => {
    const editor = editing(there)
    const saved = { ...sheet, sheet: { id: 's', fecha: '2/3/2026', vista } }
    await saveSheet(saved, 'tr a b', opened, editor.set)
    return editor.block
  }
  expect(await save('lado')).toBe(there)
  expect((await save('arriba')).lam).toContain('arriba')
})

test.each([
  [{ image: '' }, 'La herramienta no pudo crear la imagen de la lámina.'],
  [{ imageCard: 'broken' }, 'No se pudo guardar la lámina.'],
])('a sheet with %j changes nothing', async (saved, refusal) => {
  const set = vi.fn()
  expect(await saveSheet({ ...sheet, ...saved }, 'tr a b', aBlock(), set)).toBe(refusal)
  expect(set).not.toHaveBeenCalled()
})

test.each(['{', '7', ''])('the stored text "%s" is no sheet', lam => {
  expect(sheetOf(aBlock({ lam }), '')).toBeNull()
})
