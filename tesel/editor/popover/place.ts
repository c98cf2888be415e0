import { clamp } from '../../../common/clamp.ts'

/** Where the properties popover goes: beside the selection, covering as little of it as it can. */

export interface Size {
  w: number
  h: number
}

export interface Box extends Size {
  x: number
  y: number
}

const EDGE = 8
const GAP = 10

/** The popover's place in the stage; all in stage pixels. */
export function bestPlace(popover: Size, stage: Size, selection: Box): { x: number; y: number } {
  const { w, h } = popover
  const [right, bottom] = [stage.w - w - EDGE, stage.h - h - EDGE]
  const middleX = selection.x + selection.w / 2 - w / 2
  const middleY = selection.y + selection.h / 2 - h / 2
  return clearest(popover, stage, selection, [
    [middleX, selection.y - h - GAP],
    [middleX, selection.y + selection.h + GAP],
    [selection.x + selection.w + GAP, middleY],
    [selection.x - w - GAP, middleY],
    [EDGE, EDGE],
    [right, EDGE],
    [EDGE, bottom],
    [right, bottom],
  ])
}

/**
 * Where a list of the popover opens: under its button, above it, or beside it where the stage is low. Never over the
 * button, where a tap to close the list would choose an option.
 */
export function listPlace(list: Size, stage: Size, button: Box): { x: number; y: number } {
  const { x, y, w, h } = button
  return clearest(list, stage, button, [
    [x, y + h + LIST_GAP],
    [x, y - list.h - LIST_GAP],
    [x + w + LIST_GAP, y],
    [x - list.w - LIST_GAP, y],
  ])
}

const LIST_GAP = 4

/** The one of `places` that covers the least of `seen`; of equally good ones, the first. */
function clearest(
  { w, h }: Size,
  stage: Size,
  seen: Box,
  places: readonly (readonly [x: number, y: number])[],
): { x: number; y: number } {
  const [right, bottom] = [stage.w - w - EDGE, stage.h - h - EDGE]
  const [first, ...others] = places.map(([x, y]) => ({
    x: clamp(x, EDGE, right),
    y: clamp(y, EDGE, bottom),
    w,
    h,
  }))
  let best = first!
  for (const place of others) if (overlap(place, seen) < overlap(best, seen) - 1) best = place
  return { x: best.x, y: best.y }
}

/** How high the popover may be in the visible part of the stage, and where its top then goes. */
export function fittedHeight(content: number, top: number, visible: number): { max?: number; top: number } {
  const room = visible - 2 * EDGE
  const max = content > room + 1 ? room : undefined
  const bottom = top + Math.min(content, room)
  return { max, top: bottom > visible - EDGE ? Math.max(EDGE, top - (bottom - visible + EDGE)) : top }
}

function overlap(a: Box, b: Box): number {
  const width = Math.min(a.x + a.w, b.x + b.w) - Math.max(a.x, b.x)
  const height = Math.min(a.y + a.h, b.y + b.h) - Math.max(a.y, b.y)
  return Math.max(0, width) * Math.max(0, height)
}
