import type { FigureDrag } from '../drag.ts'
import type { MoveContext } from '../joints.ts'
import type { Point } from '../points.ts'
import { editor } from '../state.ts'

/**
 * What the pointer does from one press to its release. Each kind of gesture has its own module, which keeps its state;
 * the picture and the menus see only `drag`.
 */
export interface Gesture {
  drag: FigureDrag
  /** Whether a finger that has moved by that many pixels may begin to drag. */
  begins?(pixels: number): boolean
  /** Records no undo step: the gesture doesn't change the sheet, or records the step itself. */
  silent?: true
  move(at: Point, event: PointerEvent): void
  release?(): void
  /** Called when the finger has rested for a while: changes the sheet, and returns the gesture that takes over. */
  hold?(): Gesture
}

/** For items that the mannequin holds: a finger may tremble by a few pixels during the long press that frees them. */
export const isPastTremble = (pixels: number) => pixels >= 8

export function moveContext(): MoveContext {
  const { magnet, grid, free, view, drag } = editor
  return { magnet, grid, free, viewWidth: view.w, drag: drag ?? {} }
}

/** Rounds a coordinate of what is dragged: to tens while grid and magnet are on, else to whole units. */
export function toGrid(value: number): number {
  return editor.magnet && editor.grid ? Math.round(value / 10) * 10 : Math.round(value)
}
