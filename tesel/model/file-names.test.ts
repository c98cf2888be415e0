import { expect, test } from 'vitest'
import { exportFileName } from './file-names.ts'

test.each([
  ['Salida a centros (2ª fase)', 'Salida-a-centros-2-fase'],
  ['', 'Pizarra'],
  ['¿…?', 'Pizarra'],
  ['x'.repeat(80), 'x'.repeat(60)],
])('names the picture of "%s"', (title, name) => {
  expect(exportFileName(title)).toMatch(new RegExp(`^\\d{4}-\\d\\d-\\d\\d_VELMAR_Tesel_${name}$`))
})
