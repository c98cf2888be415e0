import { fixed } from '../../common/markup.ts'
import type { Point } from './types.ts'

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
