import { expect, test } from 'vitest'
import { imageFileName } from './download-image.ts'

test.each([
  ['Ñandú 3/4 — prueba', 'image/jpeg', 'Nandu-3-4-prueba.jpg'],
  ['¿?', 'image/png', 'Pizarra.png'],
  ['a'.repeat(70), '', `${'a'.repeat(60)}.jpg`],
])('the picture "%s" of type "%s" is saved as "…%s"', (title, type, end) => {
  expect(imageFileName(title, type, new Date(2026, 2, 5, 23, 59))).toBe(`2026-03-05_VELMAR_Norba_${end}`)
})
