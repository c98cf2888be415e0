import type { ReactNode } from 'react'
import { useApp } from '../../core/profile/context.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { Button } from '../../shell/controls/button.tsx'
import { DatePicker } from '../../shell/dates/date-picker.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { dayAndMonth, quoted } from '../model/texts.ts'
import { type BoundaryMove, closeDialog, closing, type TeamDay } from './page-state.ts'
import { applyBoundaryMove, markDayOff } from './season-actions.ts'
import { clearDay, copyDayPlacements, dayPlaces } from './session-actions.ts'

export function CopyDayPicker({ day }: { day: TeamDay }) {
  const app = useApp()
  return (
    <DatePicker
      label="Copiar a otro día"
      a={day.iso}
      sinBorrar
      onSet={date => closing(() => copyDayPlacements(app, day, date))()}
      onClose={closeDialog}
    />
  )
}

export function ClearDayDialog({ day }: { day: TeamDay }) {
  const app = useApp()
  const count = dayPlaces(day).length
  return (
    <LossDialog
      title="Quitar los entrenamientos del día"
      accept="Sí, quitar"
      onAccept={() => clearDay(app, day)}
      decline="Cancelar"
    >
      {count === 1 ? 'Se quitará el entrenamiento' : `Se quitarán los ${count} entrenamientos`} de {day.team}{' '}
      del {dayAndMonth(day.iso)}.{' '}
      {count === 1
        ? 'Sigue en tu lista de entrenamientos; solo se quita de este día.'
        : 'Siguen en tu lista de entrenamientos; solo se quitan de este día.'}
    </LossDialog>
  )
}

export function DayOffConflictDialog({ day }: { day: TeamDay }) {
  const app = useApp()
  const count = dayPlaces(day).length
  return (
    <LossDialog
      title="Este día ya tiene entrenamientos"
      accept="Quitarlos y marcar día libre"
      onAccept={() => markDayOff(app, day)}
      decline="Descartar"
    >
      El {dayAndMonth(day.iso)}{' '}
      {count === 1 ? 'hay un entrenamiento puesto' : `hay ${count} entrenamientos puestos`} para {day.team}.
      Para marcarlo como día libre hay que quitarlos de este día (siguen en tu lista de entrenamientos).
    </LossDialog>
  )
}

export function BoundaryDeleteDialog({ move }: { move: BoundaryMove }) {
  const { del, short } = move.plan
  const isOne = del.length === 1
  return (
    <LossDialog
      title={isOne ? 'Se eliminará un mesociclo' : `Se eliminarán ${del.length} mesociclos`}
      accept="Aceptar y eliminar"
      onAccept={() => applyBoundaryMove(move)}
      decline="Descartar"
    >
      Al mover «{move.label}» al {formatDateDMY(move.iso)},{' '}
      {isOne
        ? `el mesociclo ${quoted(del)} queda fuera de la temporada y se eliminará`
        : `los mesociclos ${quoted(del)} quedan fuera de la temporada y se eliminarán`}
      , con sus horarios. Los entrenamientos no se borran.
      {short.length > 0 && ` Además se acortará: ${quoted(short)}.`}
    </LossDialog>
  )
}

interface LossDialogProps {
  title: string
  accept: string
  onAccept: () => void
  decline: string
  children: ReactNode
}

/** Asks before something is taken off the calendar. */
function LossDialog({ title, accept, onAccept, decline, children }: LossDialogProps) {
  return (
    <ConfirmDialog
      onClose={closeDialog}
      titulo={title}
      texto={children}
      botones={
        <Button tipo="acento" peligro onClick={closing(onAccept)}>
          {accept}
        </Button>
      }
      segunda={<Button onClick={closeDialog}>{decline}</Button>}
    />
  )
}
