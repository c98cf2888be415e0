import { expect, test, vi } from 'vitest'
import { slotsOf } from '../widgets/phases.ts'
import { aBlock, aPhase, editing } from '../widgets/test-blocks.ts'
import { shrinkLargeImages } from './size-watch.ts'

vi.mock('../frames/fit-image.ts', () => ({
  async fitImage(image: string) {
    if (image[0] === '!') throw new Error('not a picture')
    return image[0]!.toUpperCase()
  },
}))

const large = (letter: string) => letter.repeat(194_561)
const block = aBlock({
  img: large('!'),
  ph: [large('a'), 'b'.repeat(194_560), large('a')].map((img, at) => aPhase(`f${at}`, { img })),
})

test("all large pictures of an exercise are shrunk, even after one that can't be read", async () => {
  const editor = editing(block)
  await shrinkLargeImages(block, editor.set, () => true)
  expect(slotsOf(editor.block).map(({ img }) => img.slice(0, 2))).toEqual(['!!', 'A', 'bb', 'A'])
})

test('an exercise is not changed once its editor is closed', async () => {
  const set = vi.fn()
  await shrinkLargeImages(block, set, () => false)
  expect(set).not.toHaveBeenCalled()
})
