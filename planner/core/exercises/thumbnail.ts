import { loadImage, scaleToCanvas } from '../../../common/image.ts'

/** Raised when thumbnails are made another way; older ones are then renewed. */
export const THUMBNAIL_VERSION = 3

const LONGEST_SIDE = 720

/** A small JPEG of a picture, on white; empty without a picture or when it can't be read. */
export async function makeThumbnail(image: string): Promise<string> {
  if (!image) return ''
  try {
    const canvas = scaleToCanvas(await loadImage(image), LONGEST_SIDE)
    const pen = canvas.getContext('2d')!
    pen.globalCompositeOperation = 'destination-over'
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', 0.85)
  } catch {
    return ''
  }
}
