import { pointDistance } from '../../model/points.ts'
import type { Point } from '../../model/types.ts'

/** Remembers a tap, and tells whether it is the second quick one on the same thing. A third tap is a first one again. */
export function isDoubleTap(key: string, at: Point): boolean {
  const before = lastTap
  rememberTap(key, at)
  const isSecond = before?.key === key && Date.now() - before.time < 380 && pointDistance(at, before.at) < 24
  if (isSecond) lastTap = null
  return isSecond
}

/** Remembers a tap that can only be the first of a double tap. */
export function rememberTap(key: string, at: Point): void {
  lastTap = { key, time: Date.now(), at }
}

interface Tap {
  key: string
  time: number
  at: Point
}

let lastTap: Tap | null = null
