import { expect, test, vi } from 'vitest'
import { newLook } from './new-look.ts'

// A picture here is its height and its pixels.
vi.mock('../../../common/image.ts', () => ({
  loadImage: async (image: string) => JSON.parse(image),
  scaleToCanvas: (image: object) => image,
  pixelsOf: ([height, ...data]: number[]) => ({ height, data }),
}))

test.each([
  ['that was only painted elsewhere', '[1,100,100]', '[1,110,95]', false],
  ['with another part of the pitch', '[1,100,100]', '[1,100,160]', true],
  ['with a header', '[1,100,100]', '[2,100,100]', true],
  ['in place of a broken one', 'broken', '[1,100,100]', true],
  ['in place of none', '', '[1,100,100]', true],
])('a picture %s', async (_, before, now, isNew) => {
  expect(await newLook(before, now)).toBe(isNew ? now : before)
})
