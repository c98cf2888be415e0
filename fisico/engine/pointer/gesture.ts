import type { FigureDrag } from '../drag.ts'
import type { MoveContext } from '../joints.ts'
import type { Point } from '../points.ts'
import { editor } from '../state.ts'

/**
 * What the pointer does from one press to its release. Each kind is a module of its own that keeps what it needs to
 * itself; `drag` is what menus and picture see of it.
 */
export interface Gesture {
  drag: FigureDrag
  /** Whether the finger, so many pixels from its press, means to move; without it the first move counts. */
  begins?(pixels: number): boolean
  /** It changes nothing of the sheet, or records its own undo step. */
  silent?: true
  move(at: Point, event: PointerEvent): void
  release?(): void
  /** Held still for a while, it becomes another gesture, whose beginning is a change already. */
  hold?(): Gesture
}

/** A finger on something held may shake before it means to move it. */
export const steady = (pixels: number) => pixels >= 8

export function moveContext(): MoveContext {
  const { magnet, grid, free, view, drag } = editor
  return { magnet, grid, free, viewWidth: view.w, drag: drag ?? {} }
}

/** A coordinate as things are put down: on tens while the grid catches, else on whole units. */
export function settled(value: number): number {
  return editor.magnet && editor.grid ? Math.round(value / 10) * 10 : Math.round(value)
}
