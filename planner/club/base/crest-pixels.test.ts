import { describe, expect, test } from 'vitest'
import type { Pixels } from '../../../common/pixels.ts'
import { hexToRgb } from '../../core/base/colour.ts'
import { crestEdgeColour, crestPalette, cropCrest, stripCrestBackground } from './crest-pixels.ts'

const COLOURS: Record<string, string> = {
  W: '#FFFFFF',
  R: '#C8262E',
  r: '#D03A42',
  B: '#0B5FA5',
  g: '#808080',
}

/** A picture drawn with letters, each a square of 8 pixels; "." is transparent. */
function draw(...rows: string[]): Pixels {
  const [width, height] = [rows[0]!.length * 8, rows.length * 8]
  const data = new Uint8ClampedArray(width * height * 4)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const colour = COLOURS[rows[y >> 3]![x >> 3]!]
      if (colour) data.set([...hexToRgb(colour)!, 255], (y * width + x) * 4)
    }
  return { width, height, data }
}

/** The picture as letters again, from the pixel in the middle of each square; "." where that is nearly transparent. */
function toLetters(picture: Pixels): string[] {
  return Array.from({ length: picture.height / 8 }, (_, row) =>
    Array.from({ length: picture.width / 8 }, (_, column) => {
      const at = ((row * 8 + 4) * picture.width + column * 8 + 4) * 4
      const [red, green, blue, alpha] = picture.data.subarray(at, at + 4)
      if (alpha! < 30) return '.'
      return Object.keys(COLOURS).find(key => hexToRgb(COLOURS[key]!)!.join() === `${red},${green},${blue}`)
    }).join(''),
  )
}

describe('removing the background', () => {
  test.each([
    [
      'removes white around the crest, not within it',
      ['WWWWW', 'WWRWW', 'WRWRW', 'WWRWW', 'WWWWW'],
      ['.R.', 'RWR', '.R.'],
    ],
    ['removes both layers around the crest', ['WWWWWWW', 'WBBBBBW', 'WBBRBBW', 'WBBBBBW', 'WWWWWWW'], ['R']],
    ['leaves a crest without background as it is', ['.RRR.', 'RRWRR', '.RRR.'], ['.RRR.', 'RRWRR', '.RRR.']],
    ['leaves a plain square, or nothing would be left', ['RRR', 'RRR', 'RRR'], ['RRR', 'RRR', 'RRR']],
    ['removes only the frame of a plain square', ['WWWWW', 'WRRRW', 'WRRRW', 'WWWWW'], ['RRR', 'RRR']],
  ])('%s', (_, before, after) =>
    expect(toLetters(cropCrest(stripCrestBackground(draw(...before))))).toEqual(after),
  )

  test('makes the pixels along the cut half transparent', () => {
    const { data, width } = stripCrestBackground(draw('WWWWW', 'WWRWW', 'WRRRW', 'WWRWW', 'WWWWW'))
    // In the second row, the crest begins at x = 16.
    expect([15, 16, 17].map(x => data[(12 * width + x) * 4 + 3])).toEqual([0, 150, 255])
  })
})

test('the colour around the crest is found, with the share of the border that is opaque', () => {
  expect(crestEdgeColour(draw('BB', 'BR'))).toMatchObject({ color: [11, 95, 165], opaco: 1 })
  expect(crestEdgeColour(draw('...', '.R.', '...'))).toBeUndefined()
  // If the corners have different colours, the commonest colour of the border counts.
  expect(crestEdgeColour(draw('RgBB', 'gggB', '....'))!.color).toEqual([11, 95, 165])
})

test('the palette has distinct colours, the strongest first, and no greys', () => {
  expect(crestPalette(draw('RRRR', 'rrBB', 'gWW.'))).toEqual(['#C8262E', '#0B5FA5'])
  expect(crestPalette(draw('.'))).toEqual([])
  // A colour counts even if it fills only one of 400 squares.
  const small = [...Array(9).fill('R'.repeat(40)), `B${'R'.repeat(39)}`]
  expect(crestPalette(draw(...small))).toEqual(['#C8262E', '#0B5FA5'])
})

test('the palette has a colour even if its pixels vary slightly', () => {
  const crest = draw('RR', 'RR', 'RR', 'BB')
  // Every second pixel of the red part gets a little more blue.
  for (let at = 2; at < crest.width * 24 * 4; at += 8) crest.data[at]! += 2
  expect(crestPalette(crest)).toEqual(['#C8262E', '#0B5FA5'])
})

test('a fully transparent picture is not cropped', () => {
  expect(cropCrest(draw('..'))).toMatchObject({ width: 16, height: 8 })
})
