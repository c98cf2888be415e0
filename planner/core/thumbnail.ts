import { loadImage, newCanvas } from '../../common/image.ts'

/** Raised when thumbnails are made another way; older ones are then renewed. */
export const THUMBNAIL_VERSION = 3

const LONGEST_SIDE = 720

/** A small JPEG of a picture, on white; empty without a picture or when it can't be read. */
export async function makeThumbnail(image: string): Promise<string> {
  if (!image) return ''
  try {
    const picture = await loadImage(image)
    const { naturalWidth: width, naturalHeight: height } = picture
    const scale = Math.min(1, LONGEST_SIDE / Math.max(width, height))
    const [canvas, pen] = newCanvas(width * scale, height * scale)
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, canvas.width, canvas.height)
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', 0.85)
  } catch {
    return ''
  }
}
