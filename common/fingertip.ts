import { clamp } from './clamp.ts'

/** How far a fingertip rolls while it taps, in pixels. */
export const FINGERTIP_PX = 10

/**
 * How much of a finger's movement the dragged thing follows, from 0 to 1. It sets off, without a jump, once the finger has
 * moved further than a fingertip rolls, and has caught up with the finger after three times that distance.
 */
export function dragShare(pixels: number): number {
  return clamp(1.5 * (1 - FINGERTIP_PX / pixels), 0, 1)
}
