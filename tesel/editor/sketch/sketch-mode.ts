import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { pickTool, setTrayCollapsed } from '../canvas/tool-state.ts'
import { confirmBox } from '../dialogs/boxes.ts'
import { closeMenu } from '../dialogs/modal-store.ts'
import { endSketchStroke } from './sketch-pointer.ts'
import { sketchStrokes } from './sketch-strokes.ts'

/** While the mode is on, a single pointer on the stage draws over the board by hand instead of moving items. */
export function toggleSketchMode(): void {
  if (session.lapiz.on) void leaveSketchMode()
  else enterSketchMode()
}

function enterSketchMode(): void {
  selectItem(null)
  pickTool(null)
  closeMenu()
  Object.assign(session.lapiz, {
    on: true,
    undo: [],
    redo: [],
    ini: { strokes: sketchStrokes(), sketch: boardContext.board?.sk },
    activo: false,
  })
  if (session.fs) {
    session.trayCat = 'sk'
    setTrayCollapsed(false, 'tab')
  }
  renderBoard()
}

/** Leaves the mode. Asks first whether changed strokes should stay, but not if only the background was changed. */
export async function leaveSketchMode(): Promise<void> {
  const { lapiz } = session
  if (!lapiz.on) return
  endSketchStroke()
  const { ini } = lapiz
  const strokes = sketchStrokes()
  if (ini && strokes !== ini.strokes && strokes.length) {
    const answer = await confirmBox(
      svg`¿Quieres mantener el dibujo?<small>Si lo mantienes se queda encima de las fichas y flechas. Si no, se descarta.</small>`,
      [
        { t: 'Seguir dibujando', v: 'stay', cls: 'ghost' },
        { t: 'Descartar', v: 'drop', cls: 'danger' },
        { t: 'Mantener', v: 'keep', cls: 'primary' },
      ],
    )
    // Another board may have been opened while the question was shown.
    if (lapiz.ini !== ini || (answer !== 'keep' && answer !== 'drop')) return
    if (answer === 'drop') putBack(ini.sketch)
  }
  exitSketchState()
  renderBoard()
}

/** Ends the mode at once and without a question. The sketch stays as it is. */
export function exitSketchState(): void {
  if (!session.lapiz.on) return
  endSketchStroke()
  // Removes the eraser's ring, which may be shown even without a stroke.
  paintLayer('gSkLive')
  Object.assign(session.lapiz, { on: false, undo: [], redo: [], ini: null, activo: false })
  if (session.trayCat === 'sk') session.trayCat = ''
}

function putBack(sketch: NonNullable<typeof session.lapiz.ini>['sketch']): void {
  const { board } = boardContext
  if (!board) return
  if (sketch) board.sk = sketch
  else delete board.sk
  markDirty()
}
