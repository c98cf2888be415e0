import { type Picture, scaleToCanvas } from '../../../common/image.ts'
import { rgbToHex } from '../../core/base/colour.ts'
import type { Kit } from '../../core/teams/team-model.ts'

/** The colours of a kit that a photo can give. */
export type KitColour = 'c1' | 'c2' | 'sh' | 'so'

interface Size {
  readonly width: number
  readonly height: number
}

const SAMPLE_SIDE = 300
const LONGEST_PHOTO = 60_000

/** A small copy of a photo, to store and to take colours from. Transparent parts become white: a JPEG shows them black. */
export function kitSample(picture: Picture): HTMLCanvasElement {
  const sample = scaleToCanvas(picture, SAMPLE_SIDE)
  const pen = sample.getContext('2d')!
  pen.globalCompositeOperation = 'destination-over'
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, sample.width, sample.height)
  return sample
}

/** The photo as it is kept with the kit. */
export function compressKitPhoto(canvas: HTMLCanvasElement): string {
  const photo = canvas.toDataURL('image/jpeg', 0.72)
  return photo.length > LONGEST_PHOTO ? canvas.toDataURL('image/jpeg', 0.5) : photo
}

/** The average colour around a point, given as shares of the photo's width and height. */
export function sampleColourAt(sample: HTMLCanvasElement, x: number, y: number): string {
  const pen = sample.getContext('2d')!
  const { left, top, side } = squareAround(sample, x, y)
  const { data } = pen.getImageData(left, top, side, side)
  const mean = (channel: number) => {
    let sum = 0
    for (let i = channel; i < data.length; i += 4) sum += data[i]!
    return sum / (side * side)
  }
  return rgbToHex(mean(0), mean(1), mean(2)).toLowerCase()
}

/** A small square around the point; near the photo's edge it is moved inwards. */
export function squareAround({ width, height }: Size, x: number, y: number) {
  const reach = Math.max(2, Math.round(Math.min(width, height) * 0.015))
  const start = (share: number, length: number) =>
    Math.max(0, Math.min(Math.round(share * length), length - reach - 1) - reach)
  return { left: start(x, width), top: start(y, height), side: 2 * reach + 1 }
}

/** The colours that shirt, shorts and socks have in the photo. */
export function sampleKitColours(sample: HTMLCanvasElement): Partial<Pick<Kit, KitColour>> {
  return Object.fromEntries(kitPoints(sample).map(([part, x, y]) => [part, sampleColourAt(sample, x, y)]))
}

/**
 * Turns a tap in the box into a point on the photo, as shares of its width and height. The photo is shown whole and centred
 * in the box; a tap beside it gives `undefined`.
 */
export function pointOnPhoto(
  photo: Size,
  box: Size,
  x: number,
  y: number,
): [x: number, y: number] | undefined {
  const scale = Math.min(box.width / photo.width, box.height / photo.height)
  const across = 0.5 + (x - box.width / 2) / (photo.width * scale)
  const down = 0.5 + (y - box.height / 2) / (photo.height * scale)
  return [across, down].every(share => share >= 0 && share <= 1) ? [across, down] : undefined
}

/** Where the clothes lie: side by side in a wide photo, else one above the other. */
export function kitPoints({
  width,
  height,
}: Size): readonly (readonly [part: KitColour, x: number, y: number])[] {
  if (width > 1.3 * height)
    return [
      ['c1', 0.2, 0.5],
      ['sh', 0.52, 0.5],
      ['so', 0.82, 0.5],
    ]
  return [
    ['c1', 0.5, 0.24],
    ['sh', 0.5, 0.55],
    ['so', 0.5, 0.86],
  ]
}
