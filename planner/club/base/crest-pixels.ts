import { cropToContent, floodPixels, type Pixels } from '../../../common/pixels.ts'
import { type Channels, rgbToHex } from '../../core/base/colour.ts'

/**
 * Removes the plain background around a crest, and finds the crest's colours. The distance between two colours is the sum
 * of the differences of their channels, 0 to 765.
 */

/** A pixel with no more alpha than this counts as transparent. */
const CLEAR = 20
/** A pixel with no more alpha than this can hardly be seen: the crest is cropped as if it were transparent. */
const FAINT = 30

interface CrestEdge {
  /** The mean colour of those border pixels that look like the background. */
  color: Channels
  /** The share of the border that is opaque, from 0 to 1. */
  opaco: number
  /** The share of the border that has the background's colour. */
  parte: number
}

/** The colour that surrounds the crest; nothing when the border is clear. */
export function crestEdgeColour(picture: Pixels): CrestEdge | undefined {
  const border = borderOf(picture)
  const opaque = border
    .filter(pixel => alphaAt(picture, pixel) > CLEAR)
    .map(pixel => colourAt(picture, pixel))
  const background = cornerColour(picture) ?? commonestColour(opaque)
  if (!background) return undefined
  const same = opaque.filter(colour => distance(colour, background) < 60)
  const mean = (channel: 0 | 1 | 2) => same.reduce((sum, colour) => sum + colour[channel], 0) / same.length
  return {
    color: [mean(0), mean(1), mean(2)],
    opaco: opaque.length / border.length,
    parte: same.length / border.length,
  }
}

/** White where two corners are nearly white, else the colour that three corners share. */
function cornerColour(picture: Pixels): Channels | undefined {
  const corners = opaqueCorners(picture)
  const white = corners.filter(colour => colour.every(channel => channel > 225))
  if (white.length >= 2) return white[0]
  return corners.find(colour => corners.filter(other => distance(colour, other) < 40).length >= 3)
}

function commonestColour(colours: readonly Channels[]): Channels | undefined {
  const buckets = new Map<number, Channels[]>()
  for (const colour of colours) {
    const alike = buckets.get(bucketOf(colour, 32))
    if (alike) alike.push(colour)
    else buckets.set(bucketOf(colour, 32), [colour])
  }
  return [...buckets.values()].sort((a, b) => b.length - a.length)[0]?.[0]
}

/** Makes the background transparent, as far as its colour reaches in from the border, and softens the cut. */
function floodBackground(picture: Pixels): Pixels {
  const background = crestEdgeColour(picture)?.color
  if (!background) return picture
  const { width, height } = picture
  const flooded = floodPixels(
    picture,
    borderOf(picture),
    pixel => alphaAt(picture, pixel) <= CLEAR || distance(colourAt(picture, pixel), background) < 90,
  )

  const data = picture.data.slice()
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const pixel = y * width + x
      const isInside = x > 0 && y > 0 && x < width - 1 && y < height - 1
      if (flooded[pixel]) data[pixel * 4 + 3] = 0
      else if (
        isInside &&
        (flooded[pixel - 1] || flooded[pixel + 1] || flooded[pixel - width] || flooded[pixel + width])
      )
        data[pixel * 4 + 3] = Math.min(data[pixel * 4 + 3]!, 150)
    }
  return { width, height, data }
}

/**
 * Removes the background around a crest, if there is one, and then up to two more plain layers, such as a frame. The last
 * layer that can be seen always stays: a crest may be a plain square itself.
 */
export function stripCrestBackground(picture: Pixels): Pixels {
  if (opaqueCorners(cropCrest(picture)).length < 3) return picture
  let stripped = floodBackground(picture)
  if (!cropToContent(stripped, FAINT)) return picture
  for (let layer = 0; layer < 2; layer++) {
    const rest = cropCrest(stripped)
    const edge = rest.width >= 8 && rest.height >= 8 ? crestEdgeColour(rest) : undefined
    // Another layer is there only if nearly the whole border is opaque, and most of it has one colour.
    if (!edge || edge.opaco < 0.92 || edge.parte < 0.8) break
    const next = floodBackground(rest)
    if (!cropToContent(next, FAINT)) break
    stripped = next
  }
  return stripped
}

/** The part of the picture in which there is something to see; an empty picture stays as it is. */
export function cropCrest(picture: Pixels): Pixels {
  return cropToContent(picture, FAINT) ?? picture
}

/** The crest's main colours, up to five, the strongest first; greys don't count. */
export function crestPalette(picture: Pixels): string[] {
  const { width, height } = picture
  const shades = new Map<number, Shade>()
  for (let pixel = 0; pixel < width * height; pixel++) {
    if (alphaAt(picture, pixel) < 200) continue
    const colour = colourAt(picture, pixel)
    const [red, green, blue] = colour
    const most = Math.max(red, green, blue)
    const least = Math.min(red, green, blue)
    const lightness = (most + least) / 510
    const saturation = most === least ? 0 : (most - least) / (255 - Math.abs(most + least - 255))
    if (saturation < 0.22 || lightness < 0.1 || lightness > 0.92) continue
    const bucket = bucketOf(colour, 16)
    // Skips the edges between colours: smoothing mixes a colour there that the crest doesn't have. `!(… < 16)` also skips
    // the first row, as the distance to a pixel outside the picture is NaN.
    if ([1, width, width + 1].some(step => !(distance(colourAt(picture, pixel - step), colour) < 16)))
      continue
    const shade = shades.get(bucket) ?? { count: 0, red: 0, green: 0, blue: 0, saturation: 0 }
    shades.set(bucket, shade)
    shade.count++
    shade.red += red
    shade.green += green
    shade.blue += blue
    shade.saturation += saturation
  }
  const palette: Channels[] = []
  for (const { count, red, green, blue } of [...shades.values()].sort((a, b) => weight(b) - weight(a))) {
    const colour: Channels = [red / count, green / count, blue / count]
    if (palette.length < 5 && palette.every(other => distance(colour, other) > 110)) palette.push(colour)
  }
  return palette.map(([red, green, blue]) => rgbToHex(red, green, blue))
}

/** Sums over the pixels of nearly the same colour. */
interface Shade {
  count: number
  red: number
  green: number
  blue: number
  saturation: number
}

/** Every pixel counts, but a vivid one about twice as much as a dull one. */
function weight({ count, saturation }: Shade): number {
  return count * 0.4 + saturation
}

function borderOf({ width, height }: Pixels): number[] {
  const border: number[] = []
  for (let x = 0; x < width; x++) border.push(x, (height - 1) * width + x)
  for (let y = 1; y < height - 1; y++) border.push(y * width, (y + 1) * width - 1)
  return border
}

function opaqueCorners(picture: Pixels): Channels[] {
  const { width, height } = picture
  return [0, width - 1, (height - 1) * width, height * width - 1]
    .filter(pixel => alphaAt(picture, pixel) > CLEAR)
    .map(pixel => colourAt(picture, pixel))
}

function colourAt({ data }: Pixels, pixel: number): Channels {
  return [data[pixel * 4]!, data[pixel * 4 + 1]!, data[pixel * 4 + 2]!]
}

function alphaAt({ data }: Pixels, pixel: number): number {
  return data[pixel * 4 + 3]!
}

function distance(one: Channels, other: Channels): number {
  return Math.abs(one[0] - other[0]) + Math.abs(one[1] - other[1]) + Math.abs(one[2] - other[2])
}

/** Colours whose channels fall into the same steps share a bucket. */
function bucketOf([red, green, blue]: Channels, step: number): number {
  return (Math.floor(red / step) * 16 + Math.floor(green / step)) * 16 + Math.floor(blue / step)
}
