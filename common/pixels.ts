/** Red, green, blue and alpha of each pixel, row by row, as a canvas gives them. */
export interface Pixels {
  readonly width: number
  readonly height: number
  readonly data: Uint8ClampedArray<ArrayBuffer>
}

/** The smallest rectangle that contains every pixel whose alpha is above `clear`; `undefined` if there is no such pixel. */
export function cropToContent(picture: Pixels, clear: number): Pixels | undefined {
  let [left, top, right, bottom] = [picture.width, picture.height, -1, -1]
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++) {
      if (picture.data[(y * picture.width + x) * 4 + 3]! <= clear) continue
      left = Math.min(left, x)
      right = Math.max(right, x)
      top = Math.min(top, y)
      bottom = y
    }
  if (right < 0) return
  const [width, height] = [right - left + 1, bottom - top + 1]
  const data = new Uint8ClampedArray(width * height * 4)
  for (let y = 0; y < height; y++) {
    const start = ((top + y) * picture.width + left) * 4
    data.set(picture.data.subarray(start, start + width * 4), y * width * 4)
  }
  return { width, height, data }
}

/**
 * Marks with 1 every pixel that can be reached from `starts` without diagonal steps. `enters` says whether a pixel may be
 * entered, and is called only once for each.
 */
export function floodPixels(
  { width, height }: Pick<Pixels, 'width' | 'height'>,
  starts: Iterable<number>,
  enters: (pixel: number) => boolean,
): Uint8Array {
  const reached = new Uint8Array(width * height)
  const asked = new Uint8Array(width * height)
  const waiting: number[] = []
  const ask = (pixel: number) => {
    if (asked[pixel]) return
    asked[pixel] = 1
    if (!enters(pixel)) return
    reached[pixel] = 1
    waiting.push(pixel)
  }
  for (const pixel of starts) ask(pixel)
  for (let pixel = waiting.pop(); pixel !== undefined; pixel = waiting.pop()) {
    const x = pixel % width
    if (x > 0) ask(pixel - 1)
    if (x < width - 1) ask(pixel + 1)
    if (pixel >= width) ask(pixel - width)
    if (pixel < width * (height - 1)) ask(pixel + width)
  }
  return reached
}
