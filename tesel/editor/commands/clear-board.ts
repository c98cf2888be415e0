import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem } from '../../model/session.ts'
import { hasSketch } from '../../model/sketch.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { confirmBox } from '../dialogs/boxes.ts'
import { putSketch } from '../sketch/sketch-strokes.ts'

export async function clearBoard(): Promise<void> {
  const { board } = boardContext
  if (!board) return
  const sketched = hasSketch(board.sk)
  if (!board.items.length && !sketched) return showToast('La pizarra ya está vacía')
  const sure = await confirmBox(
    sketched
      ? svg`¿Borrar todo lo de esta pizarra?<small>Los elementos y el dibujo a mano alzada. Puedes recuperarlos con «Deshacer».</small>`
      : svg`¿Borrar todos los elementos de esta pizarra?<small>Puedes recuperarlos con «Deshacer».</small>`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Borrar todo', v: true, cls: 'danger' },
    ],
  )
  // Another board may have been opened while the question was shown.
  if (!sure || boardContext.board !== board) return
  pushUndo(true)
  board.items = []
  if (board.sk) putSketch(board, { ...board.sk, s: [] })
  selectItem(null)
  renderBoard()
  showToast('Pizarra vaciada')
}
