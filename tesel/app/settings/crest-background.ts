import { cropToContent, floodPixels, type Pixels } from '../../../common/pixels.ts'

/** Distances from the background's colour: nearer than SAME is background, nearer than EDGE its smooth edge. */
const SAME = 46
const EDGE = 90

/** The crest cut out of the plain background around it; nothing when there is none. */
export function cutOut(picture: Pixels): Pixels | undefined {
  const { width, height } = picture
  const border = borderOf(picture)
  const opaque = border.filter(pixel => picture.data[pixel * 4 + 3]! > 200)
  // A border that is mostly transparent: the crest is cut out already.
  if (opaque.length < 0.3 * border.length) return

  const mean = (channel: number) =>
    opaque.reduce((sum, pixel) => sum + picture.data[pixel * 4 + channel]!, 0) / opaque.length
  const [red, green, blue] = [mean(0), mean(1), mean(2)]
  const distance = (pixel: number) => {
    const [r, g, b] = [picture.data[pixel * 4]!, picture.data[pixel * 4 + 1]!, picture.data[pixel * 4 + 2]!]
    return Math.hypot(r - red, g - green, b - blue)
  }

  const data = picture.data.slice()
  let cleared = 0
  floodPixels(
    picture,
    opaque.filter(pixel => distance(pixel) < SAME),
    pixel => {
      const away = distance(pixel)
      const alpha = pixel * 4 + 3
      if (away >= SAME) {
        if (away < EDGE) data[alpha] = Math.round((data[alpha]! * (away - SAME)) / (EDGE - SAME))
        return false
      }
      data[alpha] = 0
      cleared++
      return true
    },
  )
  // So few pixels are no background, but perhaps a thin line around the crest.
  if (cleared < 0.03 * width * height) return
  return cropToContent({ width, height, data }, 20)
}

/** The pixels of the first and last row and column; the corners come twice. */
function borderOf({ width, height }: Pixels): number[] {
  const border: number[] = []
  for (let x = 0; x < width; x++) border.push(x, (height - 1) * width + x)
  for (let y = 0; y < height; y++) border.push(y * width, (y + 1) * width - 1)
  return border
}
