import { expect, test } from 'vitest'
import { passwordStrength } from './password-strength.ts'

test.each([
  ['', 0, '', false],
  ['..', 1, 'Muy débil', false],
  ['abcdefgh', 2, 'Débil', false],
  ['abcdefg1', 3, 'Aceptable', true],
  ['Abcdefg1', 3, 'Aceptable', true],
  ['Abcdef1!', 4, 'Segura', true],
  ['abcdefghijk1', 4, 'Segura', true],
  ['áéíóúáé1', 3, 'Aceptable', true],
  ['ABCDEFGHIJKLMN', 2, 'Débil', false],
])('"%s" fills %i segments: %s', (password, seg, lab, ok) => {
  expect(passwordStrength(password)).toMatchObject({ seg, lab, ok })
})
