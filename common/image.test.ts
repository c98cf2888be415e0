import { expect, test } from 'vitest'
import { canvasBlob } from './image.ts'

test('a canvas holds no pixels once its picture is made', async () => {
  const picture = new Blob()
  const canvas = { width: 2800, toBlob: (done: BlobCallback) => done(picture) } as HTMLCanvasElement
  expect(await canvasBlob(canvas)).toBe(picture)
  expect(canvas.width).toBe(0)
})
