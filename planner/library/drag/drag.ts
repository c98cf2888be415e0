import type { Point } from './drag-geometry.ts'
import type { Drop } from './drops.ts'

/** Dragged cards, from the first move after the lift until they are let go. */
export interface Drag {
  /** Called for every move, and when the page has scrolled under a resting pointer. */
  move(pointer: Point): void
  /** Called on a timer between moves, so that a drag can scroll its own row. */
  tick?(pointer: Point): void
  /** Puts the page back as it was, and says where the cards were last held. */
  end(): Drop | undefined
}
