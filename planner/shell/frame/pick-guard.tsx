import { useEffect } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { getExerciseStore, patchExerciseStore } from '../../core/exercises/exercise-store.ts'
import { patchFolderStore } from '../../core/folders/folder-store.ts'
import type { View } from '../../core/profile/context.ts'
import { editorLeaveHook } from '../../core/profile/editor-handover.ts'
import { clubServices } from '../../core/teams/club-services.ts'
import { formatDateDMY } from '../../core/time/dates.ts'
import { Button } from '../controls/button.tsx'
import { ConfirmDialog } from '../dialogs/confirm-dialog.tsx'

/** What the user was about to do, until they say whether to give up the pick in progress. */
const held = createStore<{ readonly run: (() => void) | undefined }>(() => ({ run: undefined }))

/**
 * Calls `run`, which leaves the current view. If that would end the choice of an exercise for a session, or of a session for
 * a day, the coach is asked first.
 */
export function guardPickLeave(target: View | 'lock' | 'salir', run: () => void): void {
  const picksExercise = !!getExerciseStore().xpick
  const { cpick } = getCalendarStore()
  // The exercise is chosen in the library, so going there only closes the open folder.
  if (picksExercise && target === 'exlist') patchFolderStore({ fo: undefined })
  else if (picksExercise || (cpick && !cpick.busy && target !== 'dash')) held.setState({ run })
  else run()
}

export function PickCancelDialog() {
  const run = useStore(held, state => state.run)
  useEffect(() => close, [])
  if (!run) return null

  const picksExercise = !!getExerciseStore().xpick
  return (
    <ConfirmDialog
      onClose={close}
      titulo={
        picksExercise ? '¿Cancelar la elección del ejercicio?' : '¿Cancelar la elección del entrenamiento?'
      }
      texto={`${
        picksExercise ? 'Estás añadiendo un ejercicio a un entrenamiento' : `Estás eligiendo ${pickedDay()}`
      }. Si cambias de pantalla, se cancelará esa operación.`}
      botones={
        <Button tipo="acento" onClick={close}>
          Seguir eligiendo
        </Button>
      }
      segunda={<Button onClick={() => endPick(run)}>Cancelar elección</Button>}
    />
  )
}

function close() {
  held.setState({ run: undefined })
}

function pickedDay(): string {
  const { iso = '', team = '' } = getCalendarStore().cpick ?? {}
  return `un entrenamiento para el ${[formatDateDMY(iso), team].filter(Boolean).join(' · ')}`
}

/** Gives the choice up and goes where the user wanted to go. */
export function endPick(run: () => void): void {
  close()
  if (getExerciseStore().xpick) leaveEditor(run)
  else {
    patchCalendarStore({ cpick: undefined })
    run()
  }
}

/** Calls `destination`, which leaves the shown profile, once nothing is unsaved in the open editor or on the club's page. */
export function afterEditor(destination: () => void): void {
  if (editorLeaveHook.leave) leaveEditor(destination)
  else void clubServices.leaveClub(destination)
}

/** If an exercise was being chosen, the hidden editor is shown again first: it may ask about unsaved changes. */
function leaveEditor(destination: () => void) {
  editorLeaveHook.dest = destination
  patchExerciseStore({ xpick: undefined })
  setTimeout(() => {
    if (editorLeaveHook.leave) return editorLeaveHook.leave()
    editorLeaveHook.dest = undefined
    destination()
  })
}
