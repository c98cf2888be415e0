import { compressImage } from '../../core/exercises/compress-image.ts'
import { complexImageBudget } from './budgets.ts'

/** The sizes and qualities in which a picture is tried, until it is small enough. */
export type Ladder = readonly (readonly [longestSide: number, quality: number])[]

const LADDER: Ladder = [
  [2000, 0.92],
  [2000, 0.9],
  [2000, 0.85],
  [2000, 0.8],
  [1800, 0.78],
  [1600, 0.76],
  [1400, 0.74],
  [1200, 0.72],
  [1000, 0.7],
  [800, 0.65],
]

/** The best JPEG of a picture that is at most `limit` characters long; if none is, the smallest. */
export async function fitImage(
  image: string | Blob,
  limit = complexImageBudget,
  ladder = LADDER,
): Promise<string> {
  let fitted = ''
  for (const [side, quality] of ladder) {
    fitted = await compressImage(image, side, quality)
    if (fitted.length <= limit) break
  }
  return fitted
}
