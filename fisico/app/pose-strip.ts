import './pose-strip.css'
import { svg } from '../../common/markup.ts'
import { edit } from '../engine/commands.ts'
import { play, stopAnim } from '../engine/player.ts'
import type { Frame } from '../engine/sheet.ts'
import { render } from '../engine/stage.ts'
import { editor, ensureFrame, hooks } from '../engine/state.ts'
import { element, listenForCommands, mark, part, write } from './dom.ts'
import { icon } from './icons.ts'
import { toast } from './toast.ts'

/** The buttons that choose the start or end pose for editing, and play the movement between them. */
export const poseStrip = element(svg`<div class="pose-strip">
<button type="button" class="pose" data-do="ini">Inicio</button><i></i>
<button type="button" class="play" data-do="play" title="Ver movimiento"></button><i></i>
<button type="button" class="pose" data-do="fin"></button></div>`)

const [startButton, playButton, endButton] = ['ini', 'play', 'fin'].map(run =>
  part(poseStrip, `[data-do=${run}]`),
) as [HTMLElement, HTMLElement, HTMLElement]

listenForCommands(poseStrip, {
  ini: () => editPose('ini'),
  play,
  fin() {
    if (!editor.ex.frames.fin) {
      edit(() => {
        editor.frame = 'fin'
        ensureFrame()
      })
      toast('Coloca la postura final. En gris ves la de inicio')
    }
    editPose('fin')
  },
})

function editPose(frame: Frame): void {
  stopAnim()
  editor.frame = frame
  editor.sel = null
  render()
  hooks.renderBottomSheet()
}

/** Marks the pose that is edited, and the play button while the movement is shown. */
export function showPoseStrip(): void {
  const { frame, ex, anim } = editor
  mark(startButton, 'aria-pressed', frame === 'ini')
  mark(endButton, 'aria-pressed', frame === 'fin')
  write(endButton, svg`${ex.frames.fin ? 'Final' : '+ Final'}`)
  mark(playButton, 'aria-pressed', anim !== null)
  write(playButton, icon(anim === null ? 'player-play' : 'player-stop'))
}
