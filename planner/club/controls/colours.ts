import { clamp } from '../../../common/clamp.ts'
import { isHexColour } from '../../../common/text.ts'
import { type Channels, hsvToRgb, rgbToHex, rgbToHsv } from '../../core/base/colour.ts'
import type { ClubIdentity } from '../../core/teams/club-sections.ts'

/** Hue in degrees, saturation and value in percent. */
export interface Hsv {
  readonly h: number
  readonly s: number
  readonly v: number
}

/** The hue slider ends just before a full turn, which would be red again and make the thumb jump to the start. */
const LAST_HUE = 359.99
const MOST_SWATCHES = 8

export const sliderMax = (slider: keyof Hsv): number => (slider === 'h' ? 360 : 100)

export const hexOf = ({ h, s, v }: Hsv): string => rgbToHex(...hsvToRgb(h, s, v))

/** Grey, white and black have no hue of their own: they get `hueBefore`. */
export function hsvOf(channels: Channels, hueBefore = 0): Hsv {
  const [h, s, v] = rgbToHsv(...channels)
  return { h: s > 0.5 && v > 0.5 ? h : hueBefore, s, v }
}

/** The value at a share of the track. */
export function sliderValueAt(slider: keyof Hsv, share: number): number {
  return clamp(share * sliderMax(slider), 0, slider === 'h' ? LAST_HUE : 100)
}

const DIRECTIONS: Readonly<Record<string, number>> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
}

/** The slider's value after a key press; `undefined` for keys that don't move it. */
export function sliderValueAfter(
  slider: keyof Hsv,
  value: number,
  { key, shiftKey }: { key: string; shiftKey: boolean },
): number | undefined {
  if (key === 'Home' || key === 'End') return sliderValueAt(slider, key === 'End' ? 1 : 0)
  const direction = DIRECTIONS[key]
  if (!direction) return undefined
  const moved = value + direction * (shiftKey ? 10 : 1)
  return slider === 'h' ? (moved + 360) % 360 : clamp(moved, 0, 100)
}

/** The club's two colours and those of its crest. */
export function clubPalette(club: Pick<ClubIdentity, 'c1' | 'c2' | 'pal'> | null): string[] {
  const colours = club ? [club.c1, club.c2, ...club.pal].filter(isHexColour) : []
  return [...new Set(colours.map(colour => colour.toUpperCase()))].slice(0, MOST_SWATCHES)
}
