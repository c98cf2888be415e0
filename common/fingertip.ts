import { clamp } from './clamp.ts'

/** How far a fingertip rolls while it taps, in pixels. */
export const FINGERTIP = 10

/**
 * When a finger has moved by `pixels`: the share of that way, from 0 to 1, by which the dragged thing has moved. The thing
 * sets off after `FINGERTIP` pixels, without a jump, and has caught up with the finger after three times as many.
 */
export function dragged(pixels: number): number {
  return clamp(1.5 * (1 - FINGERTIP / pixels), 0, 1)
}
