import { expect, test } from 'vitest'
import { caretIn, indexOfStep } from './kept-caret.ts'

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

test.each([
  ['a step above was deleted', 'a b* c', 'b* c'],
  ['a step above was deleted, and another reads the same', 'a b c b*', 'b c b*'],
  ['a step above was deleted, and the next reads the same', 'a b* b', 'b* b'],
  ['a step that reads the same was added above', 'a b*', 'b a b*'],
  ['a step that reads the same was added below', 'a b* c', 'a b* c b'],
  ['steps on both sides were deleted', 'a b* c d', 'b* c'],
  ['its text was changed', 'a b* c', 'a d* c'],
  ['it was deleted', 'a b* c', 'a c'],
  ['it cannot be told from others', 'a b c b* d', 'b b x a'],
])('the step with the caret is found again, or given up, when %s', (_, former, steps) => {
  // A letter is a step's text; `*` marks the step with the caret.
  const read = (text: string) => text.replace('*', '').split(' ')
  const indexIn = (text: string) => text.split(' ').findIndex(step => step.endsWith('*'))
  expect(indexOfStep(read(steps), read(former), indexIn(former))).toBe(indexIn(steps))
})
