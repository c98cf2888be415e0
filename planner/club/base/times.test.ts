import { expect, test } from 'vitest'
import { timeBeingTyped, typedTime } from './times.ts'

test.each([
  ['h', '', ''],
  ['9', '9', '09:00'],
  ['930', '93:0', '09:30'],
  ['0930', '09:30', '09:30'],
  ['23.59.1', '23:59', '23:59'],
  ['19a305', '19:30', '19:30'],
  ['905', '90:5', '09:05'],
  ['19:', '19', '19:00'],
  ['24', '24', undefined],
  ['1860', '18:60', undefined],
])('typing "%s" shows "%s" and means %s', (keys, shown, time) => {
  expect(timeBeingTyped(keys)).toBe(shown)
  expect(typedTime(shown)).toBe(time)
})
