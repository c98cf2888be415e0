import { LINE_PAIRS } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import { addTrailPoint, isCurvedTrail, reduceToBendPoints } from '../../model/trail.ts'
import type { Point } from '../../model/types.ts'

/** A line that is clearly drawn as a curve gets the bends of the pointer's path; all others are straight. */
interface FreeHand {
  add: (p: Point) => void
  bends: (start: Point, end: Point) => Point[]
}

export function freeHand(first: Point): FreeHand {
  const trail = [first]
  let curved = false
  return {
    add: p => addTrailPoint(trail, p, boardContext.ppu()),
    bends(start, end) {
      const ppu = boardContext.ppu()
      const way = [start, ...trail.slice(1), end]
      curved = trail.length >= 3 && isCurvedTrail(way, ppu, curved)
      return curved ? reduceToBendPoints(way, ppu) : []
    },
  }
}

/** Line pairs, bounces, deflections and dimension lines can't be drawn free-hand: they have a shape of their own. */
export function isFreehandLineTool(kind: string): boolean {
  return !Object.hasOwn(LINE_PAIRS, kind) && !['bounce', 'deflect', 'dim'].includes(kind)
}
