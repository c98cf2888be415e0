import { useState } from 'react'
import './session-dialogs.css'
import { TimeFields } from '../../club/base/time-fields.tsx'
import { type Times, timeBeingTyped, withTime } from '../../club/base/times.ts'
import { useApp } from '../../core/profile/context.ts'
import type { Spot } from '../../core/profile/editor-opening.ts'
import { capitalize, formatDateDMY, slotTimeText } from '../../core/time/dates.ts'
import { teamNameKey } from '../../core/time/seasons.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popToast } from '../../shell/dialogs/toast.ts'
import { teamColour } from '../../shell/display/folder-look.ts'
import { placedSession } from '../model/calendar.ts'
import { type DaySlot, whenAndWhere } from '../model/days.ts'
import { startPick } from '../model/pick.ts'
import { sessionName } from '../model/placed-sessions.ts'
import { dotted, weekdayAndDate } from '../model/texts.ts'
import { readTypedTimes } from '../model/typed-time.ts'
import { closeDialog, closing, getPageState, openDialog } from './page-state.ts'
import { openPlacedSession, saveSessionTime, spotOf, startNewSession, unassign } from './session-actions.ts'
import { useShownCalendar } from './shown-calendar.ts'

export function AddSessionDialog({ spot }: { spot: Spot }) {
  const app = useApp()
  const cancel = closing(() => spot.old && popToast('No se ha cambiado nada'))
  return (
    <ConfirmDialog
      onClose={cancel}
      titulo={spot.old ? 'Cambiar entrenamiento' : 'Añadir entrenamiento'}
      texto={`${spotText(spot)}. ¿Quieres uno nuevo o elegir uno que ya tengas preparado?`}
      botones={
        <>
          <Button tipo="acento" onClick={closing(() => startNewSession(app, spot))}>
            Nuevo entrenamiento
          </Button>
          <Button tipo="contorno" onClick={closing(() => startPick(app, spot))}>
            Uno ya preparado
          </Button>
        </>
      }
      segunda={<Button onClick={cancel}>Cancelar</Button>}
    />
  )
}

export function PlacedSessionDialog({ id, spot }: { id: string; spot: Spot }) {
  const app = useApp()
  return (
    <ConfirmDialog
      onClose={closeDialog}
      titulo={sessionName(placedSession(id))}
      texto={`${spotText(spot)}. ¿Qué quieres hacer con este entrenamiento?`}
      botones={
        <>
          <Button tipo="acento" onClick={() => openDialog({ k: 'add', spot: { ...spot, old: id } })}>
            Cambiar entrenamiento
          </Button>
          <Button onClick={closing(() => unassign(app, { id, date: spot.iso }))}>Quitar entrenamiento</Button>
        </>
      }
      segunda={<Button onClick={closeDialog}>Cancelar</Button>}
    />
  )
}

function spotText({ iso, team }: Spot): string {
  return dotted(capitalize(weekdayAndDate(iso)), team)
}

export function SlotDialog({ slot }: { slot: DaySlot }) {
  const app = useApp()
  const { calendar, readOnly } = useShownCalendar()
  const { q: team, iso } = slot
  const timeAndField = whenAndWhere(slot)
  const sessions = calendar.placedOn(iso).filter(session => teamNameKey(session.team) === teamNameKey(team.n))
  const facts = [
    ['Día:', weekdayAndDate(iso)],
    ['Hora:', slotTimeText(timeAndField) || 'Sin hora'],
    ['Campo:', timeAndField.c],
    ['Modalidad:', team.m],
    ['Porteros:', team.p],
  ]
  return (
    <Modal onClose={closeDialog} cls="slot-dialog">
      <h3>
        <ColourDot colour={teamColour(team)} />
        {team.n}
      </h3>
      <dl>
        {facts.map(
          ([name, value]) =>
            value && (
              <div key={name}>
                <dt>{name}</dt> <dd>{value}</dd>
              </div>
            ),
        )}
      </dl>
      {sessions.length > 0 && (
        <div className="slot-dialog-sessions">
          <p className="svm">Ya hay entrenamientos de este equipo ese día:</p>
          {sessions.map(session => (
            <Button
              key={session.id}
              tipo="contorno"
              onClick={closing(() => openPlacedSession(app, session.id))}
            >
              Abrir «{sessionName(session)}»
            </Button>
          ))}
        </div>
      )}
      {!readOnly && (
        <div className="nmbtns">
          <Button tipo="acento" onClick={closing(() => startNewSession(app, spotOf(slot)))}>
            Crear entrenamiento
          </Button>
          <Button tipo="contorno" onClick={closing(() => startPick(app, spotOf(slot)))}>
            Asignar uno ya creado
          </Button>
        </div>
      )}
      <div className="nmbtns">
        <Button onClick={closeDialog}>Cerrar</Button>
      </div>
    </Modal>
  )
}

export function SessionTimeDialog({ id }: { id: string }) {
  const app = useApp()
  const session = placedSession(id)
  const [times, setTimes] = useState<Times>({ a: session?.ts ?? '', b: session?.te ?? '' })
  const task = useTask()

  function change(next: Times) {
    setTimes(next)
    task.setError('')
  }

  async function save() {
    const read = readTypedTimes(times)
    if (typeof read === 'string') return task.setError(read)
    const write = () => saveSessionTime(app, id, read)
    const { dialog } = getPageState()
    const isSaved = await task.run(write, () => 'No se pudo guardar la hora.')
    // On a slow connection, the coach may have opened another dialog before the time was saved.
    if (isSaved && getPageState().dialog === dialog) closeDialog()
  }

  return (
    <Modal onClose={closeDialog} cls="time-dialog">
      <h3>Hora del entrenamiento</h3>
      <p className="svm">
        {dotted(sessionName(session), session && formatDateDMY(session.date), session?.team)}
      </p>
      <TimeFields
        {...times}
        input={side => ({
          value: times[side],
          onChange: event => change({ ...times, [side]: timeBeingTyped(event.target.value) }),
        })}
        onTime={(side, time) => change(withTime(times, side, time))}
        onEnd={b => change({ ...times, b })}
        onError={task.setError}
      />
      <p className="time-dialog-help">
        Escribe las cifras con el teclado (2000 → 20:00) o elige de la lista. Deja inicio y fin vacíos para
        quitar la hora.
      </p>
      <ErrorLine>{task.error}</ErrorLine>
      <div className="nmbtns">
        <Button tipo="acento" onClick={save}>
          Guardar
        </Button>
        <Button onClick={closeDialog}>Cancelar</Button>
      </div>
    </Modal>
  )
}
