import { moveBody } from '../joints.ts'
import { minus, type Point } from '../points.ts'
import { handlesOf, setParam } from '../scene-handles.ts'
import type { FigureItem, ParamKey } from '../sheet.ts'
import { editor, poseOf } from '../state.ts'
import { type Gesture, moveContext } from './gesture.ts'

/** Drags the whole mannequin. */
export function dragBody(at: Point): Gesture {
  const off = minus(at, poseOf(editor.frame).cadera)
  return {
    drag: { k: 'body', moved: false },
    move: finger => moveBody(editor.ex, poseOf(editor.frame), minus(finger, off), moveContext()),
  }
}

/** Drags a handle of a scene, such as a bench or a row of cones, which changes one of the scene's parameters. */
export function dragSceneHandle(item: FigureItem, key: ParamKey): Gesture {
  return {
    drag: { k: 'h', id: item.id, hk: key, moved: false },
    move([x, y]) {
      const size = item.s ?? 1
      const handle = handlesOf(item, editor.ex.vista).find(({ k }) => k === key)
      if (handle)
        setParam(item, key, handle.set((x - item.x) / (size * (item.fx ?? 1)), (y - item.y) / size, item))
    },
  }
}
