import { expect, test } from 'vitest'
import type { Pixels } from '../../../common/pixels.ts'
import { cutOut } from './crest-background.ts'

const COLOURS: Record<string, readonly number[]> = {
  W: [255, 255, 255, 255],
  R: [200, 38, 46, 255],
  // Between white and red, nearer to white.
  p: [250, 215, 217, 255],
  '.': [0, 0, 0, 0],
}

/** A picture of one letter a pixel. */
function draw(...rows: string[]): Pixels {
  const data = new Uint8ClampedArray([...rows.join('')].flatMap(letter => COLOURS[letter]!))
  return { width: rows[0]!.length, height: rows.length, data }
}

const alphas = ({ width, data }: Pixels) =>
  Array.from({ length: data.length / 4 / width }, (_, row) =>
    Array.from({ length: width }, (_, column) => data[(row * width + column) * 4 + 3]),
  )

test('the background becomes transparent, the edge of the crest fades, and white inside the crest stays', () => {
  const crest = cutOut(draw('WWWWWWW', 'WWpRpWW', 'WWRRRWW', 'WWRWRWW', 'WWRRRWW', 'WWWWWWW'))!
  // The distance of `p` from white lies between 46, where the background ends, and 46 + 44, where the crest begins.
  const faded = Math.round((255 * (Math.hypot(5, 40, 38) - 46)) / 44)
  expect(alphas(crest)).toEqual([
    [faded, 255, faded],
    [255, 255, 255],
    [255, 255, 255],
    [255, 255, 255],
  ])
})

test.each([
  ['a crest that is cut out already', ['...R...', '..RRR..', '.......']],
  ['nothing but background', ['WWWW', 'WWWW']],
  [
    'a hairline around the crest',
    ['W'.repeat(160), ...Array(158).fill(`W${'R'.repeat(158)}W`), 'W'.repeat(160)],
  ],
])('%s is left alone', (_, rows) => expect(cutOut(draw(...rows))).toBeUndefined())
