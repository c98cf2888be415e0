import { endWasLost } from '../../../common/lost-touch.ts'
import { isPalm } from '../../../common/palm.ts'
import { anchorKey } from '../../model/anchors.ts'
import { flushLiveRender } from '../../model/render-hooks.ts'
import { session } from '../../model/session.ts'
import { clearSnapFeedback, snapFeedback } from '../../model/snap-feedback.ts'
import type { Point } from '../../model/types.ts'
import { trackChange } from '../../model/undo.ts'
import { renderAnchorDots } from '../canvas/anchor-dots.ts'
import { renderConeTargets } from '../canvas/cone-pick.ts'
import {
  beginGesture,
  cancelGesture,
  currentGesture,
  lastPointer,
  letGo,
  type PointerPosition,
} from '../canvas/gesture.ts'
import { hideMagnifier, needsMagnifier, showMagnifier } from '../canvas/magnifier.ts'
import { isConeTool, isDragTool } from '../canvas/tool-state.ts'
import { cancelTwoTapLine, previewTwoTapLine, waitingEnd } from '../canvas/two-tap.ts'
import { toFieldPoint } from '../canvas/viewport.ts'
import { snapEnd, snapLineEnd } from '../items/create.ts'
import {
  cutSketchStroke,
  endSketchStroke,
  sketchPointerDown,
  sketchPointerMove,
  sketchPointerUp,
} from '../sketch/sketch-pointer.ts'
import { dropLostPaletteDrag } from '../tools/palette-drag.ts'
import { panGesture } from './pan.ts'
import { endPinch, movePinch, startPinch } from './pinch.ts'
import { press } from './press.ts'
import { isSpaceHeld } from './space-key.ts'

/** Fingers, pens and the mouse on the stage: one begins a gesture, two zoom and move the field. */

/** The last event of each pointer that is down. */
const pointers = new Map<number, PointerEvent>()

/** The time of the last press, and what takes its change back if it was a palm or a swipe from the screen's edge. */
let pressed: { timeStamp: number; takeBack?: () => void } = { timeStamp: 0 }

/** A swipe from the screen's edge is "back": within this time, the system takes the finger away from the page. */
const EDGE_SWIPE_MS = 300

/**
 * Ends touches that are over, though the page wasn't told: else each later finger would count as a second one. Called at
 * every press on the page.
 */
export function endLostTouches(next: PointerEvent): void {
  dropLostPaletteDrag(next)
  for (const last of pointers.values()) {
    if (isPalm(last, next)) takeBackPress()
    // A pen draws alone: what is down beside it is its hand, or has long been lifted.
    if (next.pointerType === 'pen' || endWasLost(last, next)) lift(last)
  }
}

export function onPointerDown(event: PointerEvent): void {
  const { pointerId, pointerType, button, timeStamp } = event
  const pen = [...pointers.values()].find(last => last.pointerType === 'pen')
  if (isPalm(event, pen)) return
  if (pen && pointerType === 'touch') lift(pen)
  pointers.set(pointerId, event)
  try {
    // Moves and release come here wherever the pointer goes.
    ;(event.currentTarget as Element).setPointerCapture(pointerId)
  } catch {}
  const pans = button === 1 || button === 2 || (button === 0 && isSpaceHeld())
  if (pans) cancelTwoTapLine()

  const [first, second] = [...pointers.values()].map(screenPoint)
  if (pointers.size === 2) startPinch(first!, second!, pressed.takeBack)
  if (pointers.size > 1 || session.pinch) return
  pressed = { timeStamp }
  const at = pointerPosition(event)
  if (pans) {
    event.preventDefault()
    beginGesture(panGesture(at, button === 2))
  } else if (button === 0) {
    if (session.lapiz.on) sketchPointerDown(event)
    else {
      lastPointer.at = at.field
      pressed.takeBack = trackChange(() => press(at, event))
    }
  }
}

export function onPointerMove(event: PointerEvent): void {
  const { pointerId } = event
  if (pointers.has(pointerId)) pointers.set(pointerId, event)
  // A palm, or a pen that hovers, moves nothing that another pointer holds.
  else if (pointers.size) return
  const [first, second] = [...pointers.values()].map(screenPoint)
  if (session.pinch) {
    if (first && second) movePinch(first, second)
    return
  }
  const gesture = currentGesture()
  const at = pointerPosition(event)
  if (session.lapiz.on && !gesture) {
    sketchPointerMove(event)
    return
  }
  lastPointer.at = at.field
  if (gesture) pressed.takeBack = trackChange(() => gesture.move(at)) ?? pressed.takeBack
  else hover(at.field, event.pointerType === 'mouse')
  updateMagnifier(at, event.pointerType)
}

/** Called when a pointer is released, and when the system takes it away. */
export function onPointerUp(event: PointerEvent): void {
  const { type, pointerId, timeStamp } = event
  const last = pointers.get(pointerId)
  if (!last) return
  if (type === 'pointercancel' && timeStamp - pressed.timeStamp < EDGE_SWIPE_MS) takeBackPress()
  lift(last, type === 'pointerup' ? event : undefined)
}

function takeBackPress(): void {
  endSketchStroke()
  cancelGesture()
  pressed.takeBack?.()
}

/** A pointer that the system took away counts as released where it was last seen. */
function lift(last: PointerEvent, release?: PointerEvent): void {
  pointers.delete(last.pointerId)
  hideMagnifier()
  clearSnapFeedback('l', 'm')
  if (session.pinch) {
    if (!pointers.size) endPinch()
    return
  }
  if (currentGesture()) {
    flushLiveRender()
    letGo()?.release(pointerPosition(release ?? last))
    // A palm's touch, which the system takes away, must not count as the first of the two taps that draw a line.
    if (!release) cancelTwoTapLine()
  } else if (session.lapiz.on) {
    if (release) sketchPointerUp(release)
    else cutSketchStroke()
  }
}

/** Forgets where the mouse was when it leaves the stage, except during a drag. */
export function onPointerLeave({ pointerType }: PointerEvent): void {
  if (session.drag || pointerType !== 'mouse') return
  lastPointer.at = null
  renderAnchorDots()
}

/** Shows what a press at `at` would tie the new item to. */
function hover(at: Point, isMouse: boolean): void {
  const start = waitingEnd()
  if (start && isMouse) {
    const end = snapLineEnd(at, start)
    snapFeedback('l', anchorKey(end.anchor))
    renderAnchorDots(end.anchor)
    previewTwoTapLine(end.at)
  } else if (isConeTool()) renderConeTargets()
  else if (isDragTool()) renderAnchorDots(snapEnd(at).anchor)
}

/** Shows the magnifier only for a finger or a pen: they hide what they aim at. */
function updateMagnifier({ field, screen }: PointerPosition, pointerType: string): void {
  const end = pointerType === 'mouse' ? undefined : currentGesture()?.lineEnd?.()
  if (end && needsMagnifier(field, end.line)) showMagnifier(end.at, screen)
  else hideMagnifier()
}

function pointerPosition(event: PointerEvent): PointerPosition {
  return { field: toFieldPoint(event), screen: screenPoint(event) }
}

function screenPoint({ clientX, clientY }: PointerEvent): Point {
  return { x: clientX, y: clientY }
}
