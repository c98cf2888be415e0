import { loadImage, scaleToCanvas } from '../../../common/image.ts'
import { rgbToHex } from '../../core/base/colour.ts'
import type { Kit } from '../../core/teams/team-model.ts'

/** A copy of the last kit photo, to take colours from. */
let sample: HTMLCanvasElement | undefined

/** The colours of a kit that a photo can give. */
export type KitColour = 'c1' | 'c2' | 'sh' | 'so'

interface Size {
  readonly width: number
  readonly height: number
}

const SAMPLE_SIDE = 300
const LONGEST_PHOTO = 60_000

export async function loadKitPhoto(photo: string): Promise<void> {
  sample = scaleToCanvas(await loadImage(photo), SAMPLE_SIDE)
}

export function forgetKitPhoto(): void {
  sample = undefined
}

/** The photo as it is kept with the kit. */
export function compressKitPhoto(canvas: HTMLCanvasElement): string {
  const photo = canvas.toDataURL('image/jpeg', 0.72)
  return photo.length > LONGEST_PHOTO ? canvas.toDataURL('image/jpeg', 0.5) : photo
}

/** The average colour around a point, given as shares of the photo's width and height. */
export function sampleColourAt(x: number, y: number): string | undefined {
  const pen = sample?.getContext('2d')
  if (!sample || !pen) return undefined
  const { left, top, side } = squareAround(sample, x, y)
  const { data } = pen.getImageData(left, top, side, side)
  const mean = (channel: number) => {
    let sum = 0
    for (let i = channel; i < data.length; i += 4) sum += data[i]!
    return sum / (side * side)
  }
  return rgbToHex(mean(0), mean(1), mean(2)).toLowerCase()
}

/** A small square around the point, moved where it would stand out of the photo. */
export function squareAround({ width, height }: Size, x: number, y: number) {
  const reach = Math.max(2, Math.round(Math.min(width, height) * 0.015))
  const start = (share: number, length: number) =>
    Math.max(0, Math.min(Math.round(share * length), length - reach - 1) - reach)
  return { left: start(x, width), top: start(y, height), side: 2 * reach + 1 }
}

/** Gives shirt, shorts and socks the colours that they have in the photo. */
export function sampleKitColours(kit: Pick<Kit, KitColour>): void {
  if (!sample) return
  for (const [part, x, y] of kitPoints(sample)) kit[part] = sampleColourAt(x, y) ?? kit[part]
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
