import type { Pixels } from './pixels.ts'

/** Pictures from files, messages and the cloud are shown only if they are data URLs: nothing is fetched for them. */
export function isDataImage(value: unknown): value is string {
  return typeof value === 'string' && /^data:image\/[a-z0-9.+-]+[;,]/i.test(value) && !/["'<>\s]/.test(value)
}

export function loadImage(source: string): Promise<HTMLImageElement> {
  return new Promise((resolve, reject) => {
    const image = new Image()
    image.onload = () => resolve(image)
    image.onerror = () => reject(new Error('The picture cannot be read.'))
    image.src = source
  })
}

export function readAsDataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

export function newCanvas(width: number, height: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width))
  canvas.height = Math.max(1, Math.round(height))
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error('This browser cannot paint pictures.')
  return [canvas, pen]
}

/** Leaves the canvas empty: Safari keeps the pixels of unused ones for a while, and iPhones end pages that hold too much. */
export function canvasBlob(canvas: HTMLCanvasElement, type = 'image/png', quality?: number): Promise<Blob> {
  return new Promise((resolve, reject) => {
    canvas.toBlob(
      blob => {
        canvas.width = 0
        if (blob) resolve(blob)
        else reject(new Error('The picture is too large.'))
      },
      type,
      quality,
    )
  })
}

export type Picture = HTMLImageElement | HTMLCanvasElement

export async function readImageFile(file: Blob): Promise<HTMLImageElement> {
  return loadImage(await readAsDataUrl(file))
}

export function pictureSize(picture: Picture): { width: number; height: number } {
  if (picture instanceof HTMLCanvasElement) return picture
  return { width: picture.naturalWidth, height: picture.naturalHeight }
}

/** The picture with its longest side at most `side`; never enlarged. */
export function scaleToCanvas(picture: Picture, side: number): HTMLCanvasElement {
  const { width, height } = pictureSize(picture)
  const scale = Math.min(1, side / Math.max(width, height))
  const [canvas, pen] = newCanvas(width * scale, height * scale)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas
}

export function pixelsOf(picture: Picture): Pixels {
  const { width, height } = pictureSize(picture)
  const [canvas, pen] = newCanvas(width, height)
  pen.drawImage(picture, 0, 0)
  return pen.getImageData(0, 0, canvas.width, canvas.height)
}

export function canvasOf({ data, width, height }: Pixels): HTMLCanvasElement {
  const [canvas, pen] = newCanvas(width, height)
  pen.putImageData(new ImageData(data, width, height), 0, 0)
  return canvas
}

/** The canvas as a JPEG data URL. Leaves it empty, like `canvasBlob`. */
export function canvasJpeg(canvas: HTMLCanvasElement, quality: number): string {
  const jpeg = canvas.toDataURL('image/jpeg', quality)
  canvas.width = 0
  return jpeg
}

/** The same on white: JPEG has no transparency. */
export function jpegOnWhite(canvas: HTMLCanvasElement, quality: number): string {
  const pen = canvas.getContext('2d')!
  pen.globalCompositeOperation = 'destination-over'
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  return canvasJpeg(canvas, quality)
}
