import { fixed } from '../../common/markup.ts'
import { fileNamePart, isHexColour, randomText } from '../../common/text.ts'
import type { Point, Theme } from './types.ts'

/** About ten characters of 0–9 and a–z: random ones, then the clock's, so that ids made at once still differ. */
export function makeId(): string {
  return randomText(7) + Date.now().toString(36).slice(-3)
}

/** A copy as storage would return it: fields without a value are gone. */
export function deepClone<T>(value: T): T {
  return JSON.parse(JSON.stringify(value))
}

/** A table's entry by a key from outside: names that every object inherits are no entries. */
export function lookUp<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined
}

/** Two decimals, a centimetre: every stored or painted coordinate passes through here. */
export function round2(value: number): number {
  return Math.round(value * 100) / 100
}

/** Path data with its numbers at two decimals: path`M${x} ${y}H${x2}`. */
export function path(parts: TemplateStringsArray, ...numbers: number[]): string {
  return parts.reduce((text, part, i) => text + fixed(numbers[i - 1]!) + part)
}

export function polylinePathD(points: readonly Point[]): string {
  return points.map((point, i) => (i ? path`L${point.x} ${point.y}` : path`M${point.x} ${point.y}`)).join('')
}

/** A full circle as path data. */
export function circlePathD(x: number, y: number, r: number): string {
  return path`M${x - r} ${y}A${r} ${r} 0 1 1 ${x + r} ${y}A${r} ${r} 0 1 1 ${x - r} ${y}Z`
}

export function lerpPoint(a: Point, b: Point, t: number): Point {
  return { x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t }
}

export function pointDistance(a: Point, b: Point): number {
  // Runs for every point of every path of a moving board; `Math.hypot` takes ten times as long.
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  return Math.sqrt(dx * dx + dy * dy)
}

/** The point at `t` of the quadratic curve from `p0` to `p2`. */
export function quadPoint(p0: Point, p1: Point, p2: Point, t: number): Point {
  return lerpPoint(lerpPoint(p0, p1, t), lerpPoint(p1, p2, t), t)
}

/** 0 (black) to 1 (white); whatever is not #RRGGBB counts as white. */
export function colorLuminance(colour: string): number {
  if (!isHexColour(colour)) return 1
  const [r, g, b] = channels(colour)
  return (0.299 * r + 0.587 * g + 0.114 * b) / 255
}

function darkenColor(colour: string, share: number): string {
  const darker = channels(colour).map(channel => Math.round(channel * (1 - share)))
  return `#${darker.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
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

/** The local date as YYYY-MM-DD. */
export function dateStamp(): string {
  const now = new Date()
  const two = (part: number) => String(part).padStart(2, '0')
  return `${now.getFullYear()}-${two(now.getMonth() + 1)}-${two(now.getDate())}`
}

/** Name of an exported picture, without extension. */
export function exportFileName(title: string): string {
  return `${dateStamp()}_VELMAR_Tesel_${fileNamePart(title).slice(0, 60) || 'Pizarra'}`
}

function channels(colour: string): [number, number, number] {
  const value = Number.parseInt(colour.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}
