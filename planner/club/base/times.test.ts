import { expect, test } from 'vitest'
import { timeBeingTyped, typedTime } from './times.ts'

test.each([
  ['', '', ''],
  ['h', '', ''],
  ['9', '9', '09:00'],
  ['18', '18', '18:00'],
  ['123', '123', '01:23'],
  ['930', '930', '09:30'],
  ['0930', '09:30', '09:30'],
  ['23.59.1', '23:59', '23:59'],
  ['19a305', '19:30', '19:30'],
  ['905', '905', '09:05'],
  // A typed colon stays, and so does the colon of "18:45" while its 8 is being replaced.
  ['19:', '19:', '19:00'],
  ['1:45', '1:45', '01:45'],
  ['7:5', '7:5', undefined],
  ['20:3', '20:3', undefined],
  ['24', '24', undefined],
  ['2400', '24:00', undefined],
  ['1860', '18:60', undefined],
])('typing "%s" shows "%s" and means %s', (keys, shown, time) => {
  expect(timeBeingTyped(keys)).toBe(shown)
  expect(typedTime(shown)).toBe(time)
})

test("each digit lands in its place, even if the phone's keyboard doesn't notice the colon", () => {
  const press = (shown: string, digit: string, at: number) =>
    timeBeingTyped(shown.slice(0, at) + digit + shown.slice(at))
  expect([...'1945'].reduce(press, '')).toBe('19:45')
})
