import { expect, test } from 'vitest'
import { abbreviateWords } from './fitted-name.tsx'

test.each([
  ['Infantil', 'Inf.'],
  ['Alevín', 'Alev.'],
  ['Benjamín', 'Benj.'],
  ['Cadete', 'Cad.'],
  ['Norte Sub-12', 'Norte Sub-12'],
  ['  Juvenil  División de Honor ', 'Juv. Div. de Hon.'],
])('shortens "%s" to "%s"', (name, short) => expect(abbreviateWords(name)).toBe(short))
