import { movementOf } from './movement.ts'
import { render } from './stage.ts'
import { editor, hooks } from './state.ts'

/** How long the movement takes from one pose to the other, in milliseconds. */
const WAY = 1300

/** The play button: shows the movement there and back until it is pressed again. */
export function play(): void {
  if (editor.anim !== null) stopAnim()
  else if (editor.ex.frames.fin) start()
  else hooks.toast('Crea primero la postura final')
}

function start(): void {
  editor.sel = null
  editor.bottomSheet = null
  hooks.renderBottomSheet()
  const poseAt = movementOf(editor.ex)
  const begun = performance.now()
  const step = () => {
    editor.animPose = poseAt(phase(performance.now() - begun))
    editor.anim = requestAnimationFrame(step)
    render()
  }
  step()
}

/** Shows the edited pose again. Call this before changing the sheet: a running movement keeps to its old poses. */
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
