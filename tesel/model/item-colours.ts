import { isHexColour } from '../../common/text.ts'
import type { Theme } from './types.ts'

/** 0 (black) to 1 (white); whatever is not #RRGGBB counts as white. */
export function colorLuminance(colour: string): number {
  if (!isHexColour(colour)) return 1
  const [r, g, b] = channels(colour)
  return (0.299 * r + 0.587 * g + 0.114 * b) / 255
}

/** The colour as stored, "auto" being the theme's ink. */
export function resolveAutoColor(colour: string | undefined, theme: Theme): string {
  return !colour || colour === 'auto' ? theme.ink : colour
}

/** The colour an item is shown in: on white paper pale colours get darker and white turns into ink. */
export function resolveColor(colour: string | undefined, theme: Theme): string {
  const shown = resolveAutoColor(colour, theme)
  if (!theme.light || !isHexColour(shown)) return shown
  if (shown.toUpperCase() === '#FFFFFF') return theme.ink
  return colorLuminance(shown) > 0.72 ? darkenColor(shown, 0.28) : shown
}

function darkenColor(colour: string, share: number): string {
  const darker = channels(colour).map(channel => Math.round(channel * (1 - share)))
  return `#${darker.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
}

function channels(colour: string): [number, number, number] {
  const value = Number.parseInt(colour.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}
