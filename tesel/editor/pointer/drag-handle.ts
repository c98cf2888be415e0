import { anchorKey, isAnchorable } from '../../model/anchors.ts'
import { boardContext, findItem } from '../../model/context.ts'
import { lerpPoint, pointDistance } from '../../model/points.ts'
import { deepClone } from '../../model/records.ts'
import { snapFeedback } from '../../model/snap-feedback.ts'
import type { BoardItem, ConeItem, LineItem, Point } from '../../model/types.ts'
import {
  type ConeTarget,
  coneRefKey,
  nearestConeTarget,
  pickConeTarget,
  renderConeTargets,
  targetReach,
} from '../canvas/cone-pick.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { renderGuides } from '../canvas/guides.ts'
import { applyHandleDrag, moveLineEnd } from '../canvas/handles.ts'
import { itemsUnder } from '../canvas/hit-test.ts'
import { multiRotateHandle, rotateMulti } from '../canvas/multi-rotate.ts'
import { isConeTool } from '../canvas/tool-state.ts'
import { expandToGroups, selectedItems, selectItems } from '../items/selection.ts'
import { withinReach } from '../items/within-reach.ts'
import { dragGesture } from './drag.ts'

export function dragHandleGesture(from: PointerPosition, item: BoardItem, key: string): Gesture {
  if (item.t === 'line' && (key === 'p1' || key === 'p2'))
    return dragLineEnd(from, item, key === 'p1' ? '1' : '2')
  if (item.t === 'cone' && Object.hasOwn(CORNERS, key))
    return dragConeCorner(from, item, key as keyof typeof CORNERS)
  const drag = { copy: deepClone(item), press: from.field }
  let at = from.field
  return dragGesture(from, {
    items: [item],
    follow({ field }) {
      at = field
      const guides = applyHandleDrag(item, key, drag, field)
      if (guides) renderGuides(guides, 1 / boardContext.ppu())
      return null
    },
    drop() {
      // Bends, numbers and labels lie where the finger is, and must be in the view; other handles only turn or size.
      if (item.t === 'line' || key === 'lbl') applyHandleDrag(item, key, drag, withinReach(at))
    },
  })
}

/** Turns several items about their middle. */
export function rotateSelectionGesture(from: PointerPosition): Gesture | null {
  const items = selectedItems()
  const handle = multiRotateHandle(items)
  if (!handle) return null
  const copies = deepClone(items)
  const angleOf = (p: Point) => (Math.atan2(p.y - handle.centre.y, p.x - handle.centre.x) * 180) / Math.PI
  const first = angleOf(from.field)
  return dragGesture(from, {
    items,
    follow({ field }) {
      rotateMulti(items, copies, handle, angleOf(field) - first)
      return null
    },
  })
}

/** For the handle of each corner of a shot cone: the field that stores what the corner is tied to. */
const CORNERS = { ca: 'a', cb: 'b', cs: 's' } as const

function dragLineEnd(from: PointerPosition, line: LineItem, end: '1' | '2'): Gesture {
  let at = from.field
  return dragGesture(from, {
    items: [line],
    follow({ field }) {
      at = field
      const anchor = moveLineEnd(line, end, field)
      snapFeedback('l', anchorKey(anchor))
      return anchor
    },
    drop() {
      // Only a free end is brought back into the view: one that is tied to an item stays with the item.
      if (!line[`a${end}`]) moveLineEnd(line, end, withinReach(at))
    },
    // The handle covers the item that the line is tied to: a tap selects that item.
    tap() {
      const covered = itemsUnder(from.screen).find(id => isAnchorable(findItem(id)))
      if (covered) selectItems(expandToGroups([covered]))
    },
    anchorsNear: () => [at],
    lineEnd: () => ({ at: { x: line[`x${end}`], y: line[`y${end}`] }, line: line.id }),
  })
}

/** The corner follows the finger, pulled towards the nearest target. Released away from all targets, it goes back. */
function dragConeCorner(from: PointerPosition, cone: ConeItem, handle: keyof typeof CORNERS): Gesture {
  const corner = CORNERS[handle]
  const corners = Object.values(CORNERS)
  const others = corners.filter(other => other !== corner).map(other => coneRefKey(cone[other]))
  const choice = { skip: new Set(others), posts: corner !== 's' }
  let [at, target] = [from.field, null as ConeTarget | null]
  return dragGesture(from, {
    items: [cone],
    follow({ field }) {
      at = field
      target = nearestConeTarget(field, 30, choice)
      const pull = target ? 1 - pointDistance(field, target.at) / targetReach(30) : 0
      cone.dp = { i: corners.indexOf(corner), p: target ? lerpPoint(field, target.at, pull) : field }
      return null
    },
    showTargets: () => renderConeTargets(choice, at),
    drop() {
      if (target) cone[corner] = target.ref
    },
    // While the shot cones' tool is active, the last cone's corners cover targets for the next: a tap picks the target.
    tap: () => isConeTool() && pickConeTarget(from.field),
    end: () => delete cone.dp,
  })
}
