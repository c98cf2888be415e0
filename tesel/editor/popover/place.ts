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

/** The popover's place in the stage; all in stage pixels. Of equally good places the first wins. */
export function bestPlace(popover: Size, stage: Size, selection: Box): { x: number; y: number } {
  const { w, h } = popover
  const [right, bottom] = [stage.w - w - EDGE, stage.h - h - EDGE]
  const middleX = selection.x + selection.w / 2 - w / 2
  const middleY = selection.y + selection.h / 2 - h / 2
  const places = [
    [middleX, selection.y - h - GAP],
    [middleX, selection.y + selection.h + GAP],
    [selection.x + selection.w + GAP, middleY],
    [selection.x - w - GAP, middleY],
    [EDGE, EDGE],
    [right, EDGE],
    [EDGE, bottom],
    [right, bottom],
  ].map(([x, y]) => ({ x: clamp(x!, EDGE, right), y: clamp(y!, EDGE, bottom), w, h }))

  let best = places[0]!
  for (const place of places) if (overlap(place, selection) < overlap(best, selection) - 1) best = place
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
