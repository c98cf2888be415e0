import { svg } from '../../../common/markup.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { session } from '../../model/session.ts'
import { postClose } from './messages.ts'
import { saveToPlanner } from './save.ts'

let isAsking = false

/** Back to the exercise; with unsaved changes only after asking, once at a time. */
export async function leaveToPlanner(): Promise<void> {
  if (!session.dirty) return postClose()
  if (isAsking) return
  isAsking = true
  const answer = await confirmBox(
    svg`<b class="tt">Vas a salir sin guardar</b>Has cambiado la pizarra. Si sales ahora, se perderán los cambios.`,
    [
      { t: 'Cancelar', v: null, cls: 'ghost' },
      { t: 'Descartar', v: 'discard', cls: 'danger' },
      { t: 'Guardar', v: 'save', cls: 'primary' },
    ],
    'stack',
  )
  isAsking = false
  if (answer === 'save') await saveToPlanner()
  if (answer === 'discard') await postClose()
}
