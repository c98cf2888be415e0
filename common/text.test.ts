import { expect, test } from 'vitest'
import { fileNamePart, foldText, isHexColour, randomText } from './text.ts'

test('folding makes accents and case irrelevant', () => {
  expect(foldText('Balón AÉREO, ñ')).toBe('balon aereo, n')
})

test('a file name keeps letters and digits only', () => {
  expect(fileNamePart('  ¿Salida 1/2: «balón»? ')).toBe('Salida-1-2-balon')
})

test('random text always has the length asked for', () => {
  for (let length = 0; length < 40; length++)
    expect(randomText(length)).toMatch(new RegExp(`^[0-9a-z]{${length}}$`))
})

test.each([
  ['#E8601C', true],
  ['#abc', false],
  ['url(x)', false],
  ['#E8601C;', false],
  [undefined, false],
])('colour %s: %s', (value, ok) => expect(isHexColour(value)).toBe(ok))
