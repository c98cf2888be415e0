import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderHooks } from '../../model/render-hooks.ts'
import { session } from '../../model/session.ts'
import { SKETCH_STROKE_LIMIT } from '../../model/sketch.ts'
import type { Board, Sketch, SketchStroke } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { confirmBox } from '../dialogs/boxes.ts'

/**
 * The strokes of the free-hand layer and their own undo history, which lasts as long as the sketch mode. A list of strokes
 * is never changed in place: if the list is the same one, nothing has changed.
 */
const NONE: SketchStroke[] = []
const MOST_STEPS = 100

export function sketchStrokes(): SketchStroke[] {
  return boardContext.board?.sk?.s ?? NONE
}

/** Shows other strokes, without a step in the history. */
export function setSketchStrokes(strokes: SketchStroke[]): void {
  const { board } = boardContext
  if (!board) return
  putSketch(board, { ...board.sk, v: 1, s: strokes })
  renderHooks.renderSk()
  bumpRev()
}

/** Changes the strokes in one step; `before` is what "Deshacer" brings back. */
export function commitSketchStrokes(strokes: SketchStroke[], before = sketchStrokes()): void {
  keep(session.lapiz.undo, before)
  session.lapiz.redo = []
  markDirty()
  setSketchStrokes(strokes)
}

export function addSketchStroke(stroke: SketchStroke): void {
  const strokes = sketchStrokes()
  if (strokes.length >= SKETCH_STROKE_LIMIT) showToast('El dibujo es muy grande; puede ir más lento')
  commitSketchStrokes([...strokes, stroke])
}

export function undoSketch(): void {
  step(session.lapiz.undo, session.lapiz.redo)
}

export function redoSketch(): void {
  step(session.lapiz.redo, session.lapiz.undo)
}

export async function clearSketch(): Promise<void> {
  const { board } = boardContext
  if (!sketchStrokes().length) return showToast('No hay dibujo que borrar')
  const sure = await confirmBox(
    svg`¿Borrar todo el dibujo?<small>Puedes recuperarlo con «Deshacer» mientras sigas dibujando.</small>`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Borrar dibujo', v: true, cls: 'danger' },
    ],
  )
  // Another board may have been opened while the question was shown.
  if (!sure || boardContext.board !== board) return
  commitSketchStrokes([])
  showToast('Dibujo borrado')
}

/** Stores a board's sketch, or removes it if it has neither strokes nor settings. */
export function putSketch(board: Board, sketch: Sketch): void {
  if (sketch.s.length || sketch.bg || sketch.exp !== undefined) board.sk = sketch
  else delete board.sk
}

function step(from: SketchStroke[][], to: SketchStroke[][]): void {
  const strokes = from.pop()
  if (!strokes) return
  keep(to, sketchStrokes())
  markDirty()
  setSketchStrokes(strokes)
}

function keep(steps: SketchStroke[][], strokes: SketchStroke[]): void {
  steps.push(strokes)
  if (steps.length > MOST_STEPS) steps.shift()
}
