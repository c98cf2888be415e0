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

/** How many numbers each command of path data takes at a time. */
const NUMBERS: Readonly<Record<string, number>> = {
  m: 2,
  l: 2,
  h: 1,
  v: 1,
  c: 6,
  s: 4,
  q: 4,
  t: 2,
  a: 7,
  z: 0,
}
const NUMBER = /[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?/gi

/** Whether a browser draws this text as a path without complaining. */
export function isPathData(text: string): boolean {
  if (!/^m/i.test(text)) return false
  return text.split(/(?=[mlhvcsqtaz])/i).every(step => {
    const [takes, rest] = [NUMBERS[step[0]!.toLowerCase()]!, step.slice(1)]
    const given = rest.match(NUMBER)?.length ?? 0
    if (/[^\s,]/.test(rest.replace(NUMBER, ''))) return false
    return takes ? given > 0 && given % takes === 0 : given === 0
  })
}
