import { expect, test } from 'vitest'
import { clubPalette, hsvOf, sliderValueAfter } from './colours.ts'

test.each([
  ['h', 355, 'ArrowRight', true, 5],
  ['h', 0, 'ArrowDown', false, 359],
  ['h', 10, 'End', false, 359.99],
  ['s', 95, 'ArrowUp', true, 100],
  ['v', 0, 'ArrowLeft', false, 0],
  ['v', 40, 'Home', false, 0],
  ['v', 40, 'Tab', false, undefined],
] as const)('slider %s at %d, %s (shift %s): %s', (slider, value, key, shiftKey, expected) => {
  expect(sliderValueAfter(slider, value, { key, shiftKey })).toBe(expected)
})

test('a colour brings its own hue; white, which has none, keeps the previous one', () => {
  expect(hsvOf([255, 255, 255], 210)).toEqual({ h: 210, s: 0, v: 100 })
  expect(hsvOf([0, 255, 0], 210).h).toBe(120)
})

test('the palette holds each valid colour once, whatever its case', () => {
  expect(clubPalette({ c1: '#c8102e', c2: '', pal: ['#C8102E', '#ffffff'] })).toEqual(['#C8102E', '#FFFFFF'])
})
