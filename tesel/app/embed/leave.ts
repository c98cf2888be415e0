import { svg } from '../../../common/markup.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { closeTopModal } from '../../editor/dialogs/modal-store.ts'
import { session } from '../../model/session.ts'
import { oneAtATime } from '../one-at-a-time.ts'
import { postClose } from './messages.ts'
import { saveToPlanner } from './save.ts'

let isAsking = false

/** The planner's back leaves, whatever is open here; pressed again while that is being asked, it cancels. */
export function followPlannerBack(): void {
  if (isAsking) closeTopModal()
  else void leaveToPlanner()
}

/** Back to the exercise; with unsaved changes only after asking. */
export const leaveToPlanner = oneAtATime(async () => {
  if (!session.dirty) return postClose()
  isAsking = true
  const answer = await confirmBox(
    svg`<b class="tt">Vas a salir sin guardar</b><small>Has cambiado la pizarra. Si sales ahora, se perderán los cambios.</small>`,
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
})
