import { pointDistance } from '../../model/points.ts'
import type { Point } from '../../model/types.ts'

/** Whether a press is the second quick one on the same thing; a third begins anew. */
export function isDoubleTap(key: string, at: Point): boolean {
  const before = lastTap
  rememberTap(key, at)
  const isSecond = before?.key === key && Date.now() - before.time < 380 && pointDistance(at, before.at) < 24
  if (isSecond) lastTap = null
  return isSecond
}

/** Lets a press count as the first of two, whatever else it does. */
export function rememberTap(key: string, at: Point): void {
  lastTap = { key, time: Date.now(), at }
}

interface Tap {
  key: string
  time: number
  at: Point
}

let lastTap: Tap | null = null
