import { expect, test } from 'vitest'
import { formatPitchMeasures } from './pitch-measures.ts'

test.each([
  ['10060', '100 x 60'],
  ['9045', '90 x 45'],
  ['1006', '1006'],
  ['100x', '100x'],
  ['100x60', '100 x 60'],
  ['90 45', '90 x 45'],
  ['10060<', '100 x 6'],
  ['10060<<', '100'],
  ['90*45', '90 x 45'],
  ['100609', '100 x 60'],
  ['1006<', '100'],
  ['1006<<', '10'],
  ['metros', ''],
])('the keys %s (< deletes) give "%s"', (keys, expected) => {
  const press = (shown: string, key: string) =>
    formatPitchMeasures(key === '<' ? shown.slice(0, -1) : shown + key, shown)
  expect([...keys].reduce(press, '')).toBe(expected)
})

test.each([
  ['95 60', '95 x 60'],
  ['105×68 m', '105 x 68'],
  ['10568x', '105 x 68'],
])('%s pasted gives "%s"', (pasted, expected) => {
  expect(formatPitchMeasures(pasted)).toBe(expected)
})

test("each digit lands in its place, even if the phone's keyboard doesn't notice the separator", () => {
  const press = (shown: string, digit: string, at: number) =>
    formatPitchMeasures(shown.slice(0, at) + digit + shown.slice(at), shown)
  expect(['10560', '9045'].map(keys => [...keys].reduce(press, ''))).toEqual(['105 x 60', '90 x 45'])
})
