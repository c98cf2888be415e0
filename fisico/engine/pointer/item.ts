import { handTo } from '../arms.ts'
import { botOf, entryOf } from '../catalogue.ts'
import { nearAttach, railOf, release, tryAttach } from '../grips.ts'
import { itemPos, twoOn } from '../holds.ts'
import { thr } from '../joints.ts'
import { cross, distance, dot, minus, type Point, plus } from '../points.ts'
import type { FigureItem } from '../sheet.ts'
import { FLOOR, type Hand } from '../skeleton.ts'
import { vibrate } from '../stage.ts'
import { editor, hooks, poseOf } from '../state.ts'
import { type Gesture, isPastTremble, moveContext, toGrid } from './gesture.ts'
import { dragJoint, followJoint } from './joint.ts'

/** Drags a free item. The floor stops it. If it is dropped near a joint that may hold it, it hangs there. */
export function dragItem(item: FigureItem, at: Point): Gesture {
  const drag: Gesture['drag'] = { k: 'i', id: item.id, moved: false }
  const off = minus(at, itemPos(item, poseOf(editor.frame)))
  let travelled = false
  return {
    drag,
    move(finger) {
      const pose = poseOf(editor.frame)
      travelled = true
      if (item.att) release(item, pose)
      const [x, y] = minus(finger, off)
      item.x = toGrid(x)
      if (entryOf(item.t).esc) return
      const floor = FLOOR - botOf(item, editor.ex.vista) * (item.s ?? 1)
      // Large equipment on older sheets, such as a bench, snaps to the floor.
      const caught = editor.magnet && !!entryOf(item.t).back && Math.abs(y - floor) < thr(moveContext())
      const rests = caught || toGrid(y) >= floor
      item.y = Math.round(rests ? floor : toGrid(y))
      drag.hot = rests || !!nearAttach(pose, item, editor.magnet)
    },
    release() {
      // An item that a long press freed stays free until it is moved.
      if (!travelled || entryOf(item.t).esc) return
      if (tryAttach(editor.ex, poseOf(editor.frame), item, moveContext())) hooks.toast('')
    },
  }
}

/** Drags an item that the mannequin holds. The joint or the hands that hold it follow the finger and take the body along. */
export function dragHeld(item: FigureItem, at: Point): Gesture {
  const pose = poseOf(editor.frame)
  const both = twoOn(item, pose)
  const off = minus(at, pose[item.att!]!)
  const apart = both && minus(pose.manoI!, pose.manoD!)
  return {
    drag: { k: both ? 'ij2' : 'ij', id: item.id, j: item.att!, moved: false },
    begins: isPastTremble,
    move(finger) {
      const goal = minus(finger, off)
      followJoint(item.att!, goal)
      if (!apart) return
      const goalI = plus(goal, apart)
      followJoint('manoI', goalI)
      // An arm that cannot reach as far holds the other one back, or the item would leave the hands.
      const pose = poseOf(editor.frame)
      const behind = distance(pose.manoD!, goal) - distance(pose.manoI!, goalI)
      if (behind > 8) handTo(pose, 'manoI', plus(pose.manoD!, apart), editor.free)
      if (behind < -8) handTo(pose, 'manoD', minus(pose.manoI!, apart), editor.free)
    },
    hold: () => letGo(item, at),
  }
}

/** Drags a hand along the bar that it grips, or the bar with both arms when the finger sets off across it. */
export function dragGrip(item: FigureItem, hand: Hand, at: Point): Gesture {
  const carry = dragHeld(item, at)
  const rail = railOf(editor.ex, poseOf(editor.frame), hand)
  // A damaged figure may lack the other hand.
  if (!rail) return carry
  const slide = dragJoint(hand, rail)
  let move: Gesture['move'] | undefined
  return {
    ...slide,
    begins: isPastTremble,
    move(finger, event) {
      const way = minus(finger, at)
      move ??= Math.abs(dot(way, rail.a)) > Math.abs(cross(way, rail.a)) ? slide.move : carry.move
      move(finger, event)
    },
    hold: () => letGo(item, at),
  }
}

function letGo(item: FigureItem, at: Point): Gesture {
  vibrate(30)
  release(item, poseOf(editor.frame))
  hooks.toast('Suelto: arrástralo donde quieras')
  return dragItem(item, at)
}
