import { newCanvas, readImageFile } from '../../../common/image.ts'

const SIDE = 192

/** Cuts a small square out of the middle of a photo. It must be small, as one document holds all profiles. */
export async function photoToAvatar(file: Blob): Promise<string> {
  const photo = await readImageFile(file)
  const { naturalWidth: width, naturalHeight: height } = photo
  const side = Math.min(width, height)
  const [canvas, pen] = newCanvas(SIDE, SIDE)
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, SIDE, SIDE)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(photo, (width - side) / 2, (height - side) / 2, side, side, 0, 0, SIDE, SIDE)
  return canvas.toDataURL('image/jpeg', 0.82)
}
