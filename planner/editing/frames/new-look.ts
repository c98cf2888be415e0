import { loadImage, pixelsOf, scaleToCanvas } from '../../../common/image.ts'

/** So small, pictures of one drawing differ by some 10 in another browser, and by more than 50 after any choice. */
const SIDE = 160
const NOISE = 24

/** The new picture of an unchanged drawing; the one before where both look the same, so that nothing has changed. */
export async function newLook(before: string, now: string): Promise<string> {
  if (!before || before === now) return now
  const small = async (image: string) => pixelsOf(scaleToCanvas(await loadImage(image), SIDE))
  try {
    const [one, other] = await Promise.all([small(before), small(now)])
    const isSame =
      one.height === other.height && one.data.every((value, at) => Math.abs(value - other.data[at]!) < NOISE)
    return isSame ? before : now
  } catch {
    return now
  }
}
