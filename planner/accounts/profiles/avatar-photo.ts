import { newCanvas, readImageFile } from '../../../common/image.ts'

const SIDE = 192

/** The middle of a picked picture as a small square: profiles travel together in one document. */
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
