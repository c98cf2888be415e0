import { svg } from '../../../common/markup.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { session } from '../../model/session.ts'
import { backChain } from '../back-chain.ts'
import { oneAtATime } from '../one-at-a-time.ts'
import { postClose } from './messages.ts'
import { saveToPlanner } from './save.ts'

/** Handles "back": the browser's, and the native shell's, which comes through the planner. */
export function stepBackOrLeave(): void {
  if (!backChain()) void leaveToPlanner()
}

/** Closes the board and returns to the exercise. If there are unsaved changes, it asks first. */
export const leaveToPlanner = oneAtATime(async () => {
  if (!session.dirty) return postClose()
  const answer = await confirmBox(
    svg`<b class="tt">Vas a salir sin guardar</b><small>Has cambiado la pizarra. Si sales ahora, se perderán los cambios.</small>`,
    [
      { t: 'Cancelar', v: null, cls: 'ghost' },
      { t: 'Descartar', v: 'discard', cls: 'danger' },
      { t: 'Guardar', v: 'save', cls: 'primary' },
    ],
    'stack',
  )
  if (answer === 'save') await saveToPlanner()
  if (answer === 'discard') await postClose()
})
