import { clamp } from '../../../common/clamp.ts'

/** Colours are texts #RRGGBB; channels are numbers from 0 to 255. */
export type Channels = readonly [red: number, green: number, blue: number]

const WHITE = '#FFFFFF'
const INK = '#111111'

/** The contrast that a colour needs to stand out from what lies behind it. */
const ENOUGH_CONTRAST = 3.2

/** From 1 for equal colours to 21 for black on white, as WCAG 2 defines it. */
export function contrastRatio(one: string, other: string): number {
  const [dark, light] = [luminance(one), luminance(other)].sort((a, b) => a - b) as [number, number]
  return (light + 0.05) / (dark + 0.05)
}

/** White or near-black, whichever reads better on the background. */
export function inkColor(background: string): string {
  return contrastRatio(background, WHITE) >= contrastRatio(background, INK) ? WHITE : INK
}

/** The colour, darkened or lightened in small steps until it stands out from the background. */
export function fixContrast(colour: string, background: string): string {
  const target = luminance(background) > 0.5 ? '#000000' : WHITE
  let fixed = colour
  for (let step = 0; step < 24 && contrastRatio(fixed, background) < ENOUGH_CONTRAST; step++)
    fixed = mixColour(target, fixed, 0.12)
  return fixed
}

/** A mix of two colours: `share` (0 to 1) is the first one's part. */
export function mixColour(one: string, other: string, share: number): string {
  const [from, to] = [rgbOfHex(other), rgbOfHex(one)]
  const mixed = (i: 0 | 1 | 2) => from[i] + (to[i] - from[i]) * share
  return rgbToHex(mixed(0), mixed(1), mixed(2))
}

export function rgbOfHex(colour: string): Channels {
  const digits = colour.replace('#', '')
  const channel = (at: number) => Number.parseInt(digits.slice(at, at + 2), 16)
  return [channel(0), channel(2), channel(4)]
}

/** Reads a colour as people type it, #F0A and f0a included; nothing for anything else. */
export function hexToRgb(typed: string): Channels | undefined {
  const digits = typed.trim().replace(/^#/, '')
  if (/^[0-9a-f]{6}$/i.test(digits)) return rgbOfHex(digits)
  return /^[0-9a-f]{3}$/i.test(digits) ? rgbOfHex(digits.replace(/./g, '$&$&')) : undefined
}

export function rgbToHex(red: number, green: number, blue: number): string {
  return `#${hexByte(red)}${hexByte(green)}${hexByte(blue)}`
}

function hexByte(channel: number): string {
  const byte = clamp(Math.round(channel), 0, 255)
  return byte.toString(16).padStart(2, '0').toUpperCase()
}

/** What the colour picker changes. */
export const HSV_SLIDERS = { h: 'Tono', s: 'Intensidad', v: 'Brillo' } as const

/** Hue in degrees, saturation and value in percent. */
export function hsvToRgb(hue: number, saturation: number, value: number): Channels {
  // Each channel follows the same curve around the colour wheel, `offset` sixths of a turn further on.
  const channel = (offset: number) => {
    const sector = (((hue / 60 + offset) % 6) + 6) % 6
    const fall = Math.max(0, Math.min(sector, 4 - sector, 1))
    return 255 * (value / 100) * (1 - (saturation / 100) * fall)
  }
  return [channel(5), channel(3), channel(1)]
}

export function rgbToHsv(
  red: number,
  green: number,
  blue: number,
): [hue: number, saturation: number, value: number] {
  const most = Math.max(red, green, blue)
  const range = most - Math.min(red, green, blue)
  const value = (most / 255) * 100
  if (!range) return [0, 0, value]
  const sector =
    most === red
      ? (green - blue) / range
      : most === green
        ? 2 + (blue - red) / range
        : 4 + (red - green) / range
  return [(sector * 60 + 360) % 360, (range / most) * 100, value]
}

/** From 0 for black to 1 for white, as WCAG 2 defines it. */
function luminance(colour: string): number {
  const [red, green, blue] = rgbOfHex(colour).map(channel => {
    const share = channel / 255
    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4
  }) as [number, number, number]
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
