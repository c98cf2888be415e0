import { mixAng, toAng } from './motion.ts'
import type { Pose } from './skeleton.ts'
import { render } from './stage.ts'
import { editor, hooks } from './state.ts'

/** One way of the movement, in milliseconds. */
const WAY = 1300

/** The play button: shows the movement there and back until it is pressed again. */
export function play(): void {
  const { ini, fin } = editor.ex.frames
  if (editor.anim !== null) stopAnim()
  else if (fin) start(ini, fin)
  else hooks.toast('Crea primero la postura final')
}

function start(ini: Pose, fin: Pose): void {
  editor.sel = null
  editor.sheet = null
  hooks.renderSheet()
  const [A, B] = [toAng(ini), toAng(fin)]
  const begun = performance.now()
  const step = () => {
    editor.animPose = mixAng(A, B, phase(performance.now() - begun))
    editor.anim = requestAnimationFrame(step)
    render()
  }
  step()
}

/** Stops a running movement and shows the edited pose again. Whatever changes the sheet calls it first. */
export function stopAnim(): void {
  if (editor.anim === null) return
  cancelAnimationFrame(editor.anim)
  editor.anim = null
  editor.animPose = null
  render()
}

/** How far the movement is after some time: 0 at the start pose, 1 at the end pose, gentle at both. */
export function phase(elapsed: number): number {
  const way = (Math.max(0, elapsed) / WAY) % 2
  const u = way > 1 ? 2 - way : way
  return u * u * (3 - 2 * u)
}
