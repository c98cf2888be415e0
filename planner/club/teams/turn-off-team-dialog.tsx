import { useState } from 'react'
import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'
import { setTeamHidden } from '../../core/teams/save-teams.ts'
import type { Team } from '../../core/teams/team-model.ts'
import type { TeamRemoval } from '../../library/filing/removal-choices.ts'
import { teamUsage } from '../../library/filing/team-usage.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import { archivedSeasonCount } from '../base/season-archive.ts'
import { Note } from '../seasons/card-parts.tsx'
import { RemovalOptions, UsageChips } from './removal-options.tsx'
import { withRemoval } from './team-cards.ts'

/** Asks what to do with the data of a team that is being switched off: hide them, or delete them. */
export function TurnOffTeamDialog({ team: { id, n }, onClose }: { team: Team; onClose: () => void }) {
  const [usage] = useState(() => teamUsage(n))
  const [step, setStep] = useState<'question' | 'deletion' | 'confirmation'>('question')
  const [choice, setChoice] = useState<TeamRemoval>('days')
  const { busy, run } = useTask()

  async function turnOff(empties: boolean, done: string): Promise<boolean> {
    const failure = await setTeamHidden(id, true, empties)
    popOutcome(failure, done)
    if (!failure) onClose()
    return !failure
  }
  const hiddenText = `«${n}» oculto: no sale en el horario ni en el calendario. Al encenderlo vuelve igual.`
  const emptiedText = `«${n}» eliminado del horario y del calendario. Al encenderlo saldrá vacío.`
  const hide = () => run(() => turnOff(false, hiddenText), messageOf)
  const empty = () => run(() => withRemoval(n, choice, () => turnOff(true, emptiedText)), messageOf)

  return (
    <Modal key={step} onClose={onClose} fixed={busy}>
      {step === 'question' && (
        <>
          <h3>¿Apagar «{n}»?</h3>
          <p className="svm">
            Si lo apagas, el equipo deja de salir en el horario y en el calendario. Tiene cosas guardadas, así
            que elige qué hacer con ellas:
          </p>
          <UsageChips usage={usage} seasons={archivedSeasonCount(n)} />
          <div className="team-stack">
            <div className="team-buttons">
              <Button tipo="acento" disabled={busy} onClick={hide}>
                Ocultar
              </Button>
              <Note>
                Lo guarda todo, aunque sus entrenamientos tampoco salen en la lista. Al volver a encenderlo,
                el equipo está igual que ahora.
              </Note>
            </div>
            <div className="team-buttons">
              <Button peligro disabled={busy} onClick={() => setStep('deletion')}>
                Eliminar lo relacionado
              </Button>
              <Note>
                Borra su horario, mesociclos, temporadas y los días del calendario. Al volver a encenderlo
                sale vacío, para ponerlo de nuevo.
              </Note>
            </div>
          </div>
          <Button disabled={busy} onClick={onClose}>
            Cancelar
          </Button>
        </>
      )}
      {step === 'deletion' && (
        <>
          <h3>Eliminar lo relacionado con «{n}»</h3>
          <p className="svm">
            Se borran su horario, sus mesociclos, sus temporadas y sus días del calendario. ¿Qué hacemos con
            sus carpetas y entrenamientos?
          </p>
          <RemovalOptions usage={usage} choice={choice} onChange={setChoice} />
          <div className="nmbtns">
            <Button
              peligro
              disabled={busy}
              onClick={choice === 'all' ? () => setStep('confirmation') : empty}
            >
              Eliminar
            </Button>
            <Button disabled={busy} onClick={() => setStep('question')}>
              Volver
            </Button>
          </div>
        </>
      )}
      {step === 'confirmation' && (
        <>
          <h3>¿Seguro que quieres borrar también sus entrenamientos?</h3>
          <p className="svm">
            Los entrenamientos de la carpeta del equipo irán a la papelera durante {DAYS_IN_TRASH} días y
            podrás recuperarlos desde ahí.
          </p>
          <div className="nmbtns">
            <Button tipo="acento" peligro disabled={busy} onClick={empty}>
              Sí, eliminar todo
            </Button>
            <Button disabled={busy} onClick={() => setStep('deletion')}>
              Volver
            </Button>
          </div>
        </>
      )}
    </Modal>
  )
}
