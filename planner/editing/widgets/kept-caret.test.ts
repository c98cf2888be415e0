import { expect, test } from 'vitest'
import { caretIn, placeOfStep } from './kept-caret.ts'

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
  ['one above has gone', 'a b* c', 'b* c'],
  ['one above has gone, and another reads the same', 'a b c b*', 'b c b*'],
  ['one above has gone, and the next reads the same', 'a b* b', 'b* b'],
  ['one was added above that reads the same', 'a b*', 'b a b*'],
  ['one was added below that reads the same', 'a b* c', 'a b* c b'],
  ['others have gone on both sides', 'a b* c d', 'b* c'],
  ['it was changed', 'a b* c', 'a d* c'],
  ['it has gone', 'a b* c', 'a c'],
  ['nobody can say which one it is', 'a b c b* d', 'b b x a'],
])('placeOfStep tells where the step with the caret is now, or -1, when %s', (_, former, steps) => {
  const read = (text: string) => text.replace('*', '').split(' ')
  const placeIn = (text: string) => text.split(' ').findIndex(step => step.endsWith('*'))
  expect(placeOfStep(read(steps), read(former), placeIn(former))).toBe(placeIn(steps))
})
