import { commitGrip, type GripRail, gripLook, railMove, twoRelease } from '../grips.ts'
import { moveJoint } from '../joints.ts'
import type { Point } from '../points.ts'
import { isHand, type Joint } from '../skeleton.ts'
import { editor, hooks, poseOf } from '../state.ts'
import { type Gesture, moveContext } from './gesture.ts'

/** Drags a joint; a hand slides along what it holds, lets go when pulled away and takes hold of what is near. */
export function dragJoint(joint: Joint, onRail: GripRail | null): Gesture {
  const drag: Gesture['drag'] = { k: 'j', j: joint, moved: false }
  let rail = onRail
  return {
    drag,
    move(at) {
      const { ex, frame } = editor
      const [pose, ctx] = [poseOf(frame), moveContext()]
      if (!isHand(joint)) {
        moveJoint(ex, pose, joint, at, ctx)
        return
      }
      if (rail && railMove(ex, pose, joint, rail, at, ctx)) return
      const bandSlipsOff = rail ? null : twoRelease(ex, pose, joint)
      moveJoint(ex, pose, joint, at, ctx)
      if (rail || bandSlipsOff?.()) hooks.toast('Mano suelta')
      rail = null
      drag.grip = gripLook(ex, pose, joint, ctx)
      if (drag.grip) hooks.toast('')
    },
    release() {
      if (!drag.moved || !drag.grip) return
      const { it } = drag.grip
      hooks.toast(commitGrip(editor.ex, poseOf(editor.frame), drag.grip, moveContext()))
      // The user will now move the item that both hands hold: select it, as the joints' dots would be in the way.
      if (it.two) editor.sel = { t: 'i', id: it.id }
    },
  }
}

/** Moves the joint on which something hangs, so that the body follows what is dragged. */
export function followJoint(joint: Joint, to: Point): void {
  moveJoint(editor.ex, poseOf(editor.frame), joint, to, moveContext())
}
