import { expect, test } from 'vitest'
import { caretIn } from './kept-caret.ts'

test.each([
  ['after it', 'Uno.| Dos.', 'Uno.| Dos. Tres.'],
  ['before it', 'Uno.| Dos.', 'Cero. Uno.| Dos.'],
  ['on both sides', 'Uno.| Dos.', 'Cero. Uno.| Dos. Tres.'],
  ['at its end', 'Uno.|', 'Uno.| Dos.'],
  ['altogether', 'Uno.|', '|'],
])('a caret keeps its place in a text that changes %s', (_, former, text) => {
  const caret = caretIn(text.replace('|', ''), former.replace('|', ''), former.indexOf('|'))
  expect(caret).toBe(text.indexOf('|'))
})
