import { clamp } from '../../../common/clamp.ts'
import { isPageZoomed } from '../../../common/page-zoom.ts'
import { wheelZoom } from '../../../common/wheel-zoom.ts'
import { closeBottomSheet } from '../commands.ts'
import { distance, middle, type Point } from '../points.ts'
import { points } from '../skeleton.ts'
import { computeView, pixelsPerUnit } from '../stage.ts'
import { editor, poseOf } from '../state.ts'
import type { Gesture } from './gesture.ts'

/** For a press on nothing: a drag moves the view if it is zoomed in, and a tap clears the selection. */
export function dragView(from: Point): Gesture {
  const { ox, oy } = editor
  const drag: Gesture['drag'] = { k: 'pan', moved: false }
  return {
    drag,
    silent: true,
    begins: pixels => pixels > 6,
    move(_, { clientX, clientY }) {
      if (editor.zf <= 1) return
      editor.ox = ox - (clientX - from[0]) / pixelsPerUnit()
      editor.oy = oy - (clientY - from[1]) / pixelsPerUnit()
      computeView()
    },
    release() {
      if (drag.moved) return
      editor.sel = null
      closeBottomSheet()
    },
  }
}

/** Two fingers zoom the view about its middle, and move it with the point between them. */
export function pinch(one: Point, two: Point): (one: Point, two: Point) => void {
  // On a zoomed page two fingers zoom the page, not the figure.
  if (isPageZoomed()) return () => {}
  const { zf, ox, oy } = editor
  // Never zero, as it is divided by: both fingers can be reported on the same pixel.
  const start = Math.max(1, distance(one, two))
  const from = middle(one, two)
  return (a, b) => {
    editor.zf = zoomed((zf * distance(a, b)) / start)
    computeView()
    const to = middle(a, b)
    editor.ox = ox - (to[0] - from[0]) / pixelsPerUnit()
    editor.oy = oy - (to[1] - from[1]) / pixelsPerUnit()
    computeView()
  }
}

export function wheel(event: WheelEvent): void {
  const factor = wheelZoom(event)
  if (!factor) return
  // A trackpad sends many small turns, and a mouse a few large ones: each of these is one step.
  editor.zf = zoomed(editor.zf * clamp(factor, 0.9, 1.1))
  if (editor.zf <= 1) editor.ox = editor.oy = 0
  computeView()
}

/** Frames the figure anew if it was moved out of sight, unless the user has zoomed or moved the view. */
export function followBody(): void {
  const { view, zf, ox, oy, frame } = editor
  if (zf !== 1 || ox || oy) return
  const hidden = points(poseOf(frame)).some(
    ([, [x, y]]) =>
      x < view.x + ROOM || x > view.x + view.w - ROOM || y < view.y + ROOM || y > view.y + view.h - ROOM,
  )
  if (hidden) computeView()
}

/** The space that must be visible around each joint, for the head or for what a hand holds. */
const ROOM = 28

function zoomed(factor: number): number {
  return clamp(factor, 0.6, 4)
}
