import { expect, test } from 'vitest'
import {
  contrastRatio,
  fixContrast,
  hexToRgb,
  hsvToRgb,
  inkColor,
  mixColour,
  rgbToHex,
  rgbToHsv,
} from './colour.ts'

test('contrast runs from 1 to 21, whichever colour comes first', () => {
  expect(contrastRatio('#E8601C', '#e8601c')).toBe(1)
  expect(contrastRatio('#000000', '#FFFFFF')).toBeCloseTo(21)
  expect(contrastRatio('#FFFFFF', '#000000')).toBeCloseTo(21)
})

test.each([
  ['#FFFFFF', '#111111'],
  ['#000000', '#FFFFFF'],
  ['#E8601C', '#111111'],
  ['#0B5FA5', '#FFFFFF'],
])('on %s one writes in %s', (background, ink) => expect(inkColor(background)).toBe(ink))

test.each([
  ['#FFFFFF', '#FFFFFF', '#868686'],
  ['#F9A825', '#FFFFFF', '#C1821D'],
  ['#0B5FA5', '#FFFFFF', '#0B5FA5'],
  ['#000000', '#141414', '#676767'],
])('%s, to stand out on %s, becomes %s', (colour, background, fixed) => {
  const near = hexToRgb(fixed)!
  const got = hexToRgb(fixContrast(colour, background))!
  for (const i of [0, 1, 2] as const) expect(Math.abs(got[i] - near[i])).toBeLessThanOrEqual(2)
})

test.each([
  ['#F0a', [255, 0, 170]],
  [' 00ff0a ', [0, 255, 10]],
  ['#12345', undefined],
  ['url(x)', undefined],
])('"%s" is read as %j', (typed, channels) => expect(hexToRgb(typed)).toEqual(channels))

test('channels are rounded, and kept between 0 and 255', () => {
  expect(rgbToHex(300, -4, 12.6)).toBe('#FF000D')
  expect(mixColour('#FFFFFF', '#000000', 0.25)).toBe('#404040')
})

test.each([
  [
    [255, 0, 0],
    [0, 100, 100],
  ],
  [
    [0, 128, 128],
    [180, 100, 50.2],
  ],
  [
    [255, 0, 170],
    [320, 100, 100],
  ],
  [
    [90, 90, 90],
    [0, 0, 35.3],
  ],
] as const)('channels %j are hue, saturation and value %j, and back', ([red, green, blue], hsv) => {
  const [hue, saturation, value] = rgbToHsv(red, green, blue)
  expect([hue, saturation, value].map(part => Math.round(part * 10) / 10)).toEqual(hsv)
  expect(hsvToRgb(hue - 360, saturation, value).map(Math.round)).toEqual([red, green, blue])
})
