import { expect, test } from 'vitest'
import { kitPoints, pointOnPhoto, squareAround } from './kit-photo.ts'

test('clothes are looked for side by side in a wide photo, else one above the other', () => {
  expect(kitPoints({ width: 1000, height: 700 })[0]).toEqual(['c1', 0.2, 0.5])
  expect(kitPoints({ width: 900, height: 700 })[0]).toEqual(['c1', 0.5, 0.24])
})

test('a colour is taken from a small square that lies within the photo', () => {
  const photo = { width: 300, height: 300 }
  expect(squareAround(photo, 0.5, 0.24)).toEqual({ left: 145, top: 67, side: 11 })
  expect(squareAround(photo, 0, 1)).toEqual({ left: 0, top: 289, side: 11 })
})

test('a tap counts on the photo, not on the margins of its box', () => {
  const tap = (x: number, y: number) =>
    pointOnPhoto({ width: 300, height: 100 }, { width: 600, height: 400 }, x, y)
  expect([tap(150, 200), tap(600, 100), tap(150, 90)]).toEqual([[0.25, 0.5], [1, 0], undefined])
})
