import {
  canvasOf,
  newCanvas,
  type Picture,
  pictureSize,
  pixelsOf,
  scaleToCanvas,
} from '../../../common/image.ts'
import type { Pixels } from '../../../common/pixels.ts'
import { teamColors } from '../../core/teams/team-model.ts'
import { crestPalette, cropCrest, stripCrestBackground } from './crest-pixels.ts'

interface ProcessedCrest {
  /** A PNG as a data URL. */
  readonly logo: string
  /** The crest's first two colours, or the app's. */
  readonly c1: string
  readonly c2: string
  readonly pal: string[]
}

/** Crests are worked on at this size: their longest side in pixels. */
export const CREST_SIDE = 320

/** The crest is stored within the club's document: if its data URL is longer than this, it is scaled down. */
const LONGEST_LOGO = 180_000
const SMALLER_SIDE = 200

/** The crest as it is kept: cropped, without its background when `strip` is set. */
export function processCrest(picture: Picture, strip: boolean): ProcessedCrest {
  const whole = pixelsOf(picture)
  const crest = cropCrest(strip ? stripCrestBackground(cropCrest(whole)) : whole)
  const pal = crestPalette(crest)
  return { logo: logoOf(crest), c1: pal[0] ?? teamColors[0], c2: pal[1] ?? '#1D1D1F', pal }
}

export interface CrestVariants {
  /** The pictures from which `con` and `sin` are made: the crest with a background, and without one. */
  readonly bCon: Picture
  readonly bSin: Picture
  readonly con: string
  readonly sin: string
  /** The picture has a background that can be removed. */
  readonly tenia: boolean
}

/** The crest with and without a background, to choose from. A picture that has none gets a white one. */
export function crestVariants(picture: Picture): CrestVariants {
  const con = processCrest(picture, false).logo
  const sin = processCrest(picture, true).logo
  if (con !== sin) return { bCon: picture, bSin: picture, con, sin, tenia: true }
  const bCon = addWhiteMargin(picture)
  return { bCon, bSin: picture, con: processCrest(bCon, false).logo, sin, tenia: false }
}

function addWhiteMargin(picture: Picture): HTMLCanvasElement {
  const { width, height } = pictureSize(picture)
  const margin = Math.round(Math.max(width, height) * 0.06)
  const [canvas, pen] = newCanvas(width + 2 * margin, height + 2 * margin)
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.drawImage(picture, margin, margin)
  return canvas
}

function logoOf(crest: Pixels): string {
  const canvas = canvasOf(crest)
  const logo = canvas.toDataURL('image/png')
  return logo.length > LONGEST_LOGO ? scaleToCanvas(canvas, SMALLER_SIDE).toDataURL('image/png') : logo
}
