import { clamp } from './clamp.ts'

/** How far a fingertip rolls while it taps, in pixels. */
export const FINGERTIP = 10

/**
 * How much of a finger's movement by `pixels` the dragged thing has followed, from 0 to 1. It sets off after `FINGERTIP`
 * pixels, without a jump, and has caught up with the finger after three times as many.
 */
export function dragged(pixels: number): number {
  return clamp(1.5 * (1 - FINGERTIP / pixels), 0, 1)
}
