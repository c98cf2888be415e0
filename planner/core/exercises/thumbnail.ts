import { compressImage } from './compress-image.ts'

/** Raise it when you change how thumbnails are made: older ones are then renewed. */
export const THUMBNAIL_VERSION = 3

const LONGEST_SIDE = 720

/** A small JPEG of a picture, on white; empty without a picture or when it can't be read. */
export async function makeThumbnail(image: string): Promise<string> {
  return image && compressImage(image, LONGEST_SIDE, 0.85).catch(() => '')
}
