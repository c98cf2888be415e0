import { clamp } from './clamp.ts'

/** How far a fingertip rolls while it taps, in pixels. */
export const FINGERTIP = 10

/**
 * The share of a finger's way that what it drags has gone: that sets off from where it lay, not with a jump, and soon
 * lies under the finger again.
 */
export function dragged(pixels: number): number {
  return clamp(1.5 * (1 - FINGERTIP / pixels), 0, 1)
}
