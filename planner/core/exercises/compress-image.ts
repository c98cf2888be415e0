import { jpegOnWhite, loadImage, readImageFile, scaleToCanvas } from '../../../common/image.ts'

/** A picture or a picked file as the data URL of a JPEG on white, with at most `side` pixels along its longer side. */
export async function compressImage(source: string | Blob, side = 640, quality = 0.65): Promise<string> {
  const picture = await (typeof source === 'string' ? loadImage(source) : readImageFile(source))
  return jpegOnWhite(scaleToCanvas(picture, side), quality)
}
