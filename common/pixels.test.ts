import { expect, test } from 'vitest'
import { cropToContent, floodPixels, type Pixels } from './pixels.ts'

/** Makes a picture from rows of digits: each is the alpha of one pixel, in tens. */
function picture(...rows: string[]): Pixels {
  const alpha = [...rows.join('')].map(digit => Number(digit) * 10)
  const data = new Uint8ClampedArray(alpha.flatMap((a, i) => [i, 0, 0, a]))
  return { width: rows[0]!.length, height: rows.length, data }
}

test('a picture is cropped to its visible pixels', () => {
  const shown = picture('00000', '00920', '00300', '00000')
  expect(cropToContent(shown, 20)).toEqual({
    width: 1,
    height: 2,
    data: new Uint8ClampedArray([7, 0, 0, 90, 12, 0, 0, 30]),
  })
  expect(cropToContent(shown, 0)).toMatchObject({ width: 2, height: 2 })
  expect(cropToContent(shown, 90)).toBeUndefined()
})

test('a flood takes no diagonal steps, and asks about each pixel once', () => {
  const map = ['..#..', '.##..', '#...#', '...#.']
  const asked: number[] = []
  const reached = floodPixels({ width: 5, height: 4 }, [0, 0, 4], pixel => {
    asked.push(pixel)
    return map.join('')[pixel] === '.'
  })
  const rows = [0, 5, 10, 15].map(start => [...reached.subarray(start, start + 5)].join(''))
  expect(rows).toEqual(['11011', '10011', '01110', '11100'])
  expect(new Set(asked).size).toBe(asked.length)
})
