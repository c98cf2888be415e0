import { loadImage, readImageFile, scaleToCanvas } from '../../../common/image.ts'

/** A JPEG data URL of a picture or a picked file, on white and never enlarged. Fails when it can't be read. */
export async function compressImage(source: string | Blob, side = 640, quality = 0.65): Promise<string> {
  const picture = await (typeof source === 'string' ? loadImage(source) : readImageFile(source))
  const canvas = scaleToCanvas(picture, side)
  const pen = canvas.getContext('2d')!
  pen.globalCompositeOperation = 'destination-over'
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', quality)
}
