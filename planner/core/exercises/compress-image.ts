import { jpegOnWhite, loadImage, readImageFile, scaleToCanvas } from '../../../common/image.ts'

/** A JPEG data URL of a picture or a picked file, on white and never enlarged. Fails when it can't be read. */
export async function compressImage(source: string | Blob, side = 640, quality = 0.65): Promise<string> {
  const picture = await (typeof source === 'string' ? loadImage(source) : readImageFile(source))
  return jpegOnWhite(scaleToCanvas(picture, side), quality)
}
