import { useStore } from 'zustand'
import { useApp } from '../core/profile/context.ts'
import { dropUnsavedWorkIn } from '../core/profile/editor-handover.ts'
import { Button } from '../shell/controls/button.tsx'
import { ConfirmDialog } from '../shell/dialogs/confirm-dialog.tsx'
import { appStore, setApp } from './app-state.ts'
import { moveOn } from './follow-profiles.ts'

/** Asks what to do with unsaved work in a profile that was deleted, or whose data may no longer be seen. */
export function OutDialog() {
  const { prof, datap, profs, dataPath } = useApp()
  const isOut = useStore(appStore, state => state.isOut)
  if (!isOut || !prof || !datap) return null
  const isGone = !profs.some(({ id }) => id === prof.id)
  // Lets the user copy what they need; the question comes again when the editor is left.
  const stay = () => setApp({ isOut: false })
  function leave() {
    // Otherwise the owner of these data would be offered the work that is given up here.
    void dropUnsavedWorkIn(dataPath())
    moveOn()
  }
  return (
    <ConfirmDialog
      cls="out-dialog"
      titulo={isGone ? 'Este perfil ya no existe' : `Ya no puedes ver los datos de ${datap.name}`}
      texto={`${isGone ? 'Se ha eliminado en otro dispositivo. ' : ''}Lo que tienes aquí sin guardar ya no se puede guardar: si sales, se pierde.`}
      onClose={stay}
      botones={
        <Button tipo="acento" onClick={leave}>
          Salir
        </Button>
      }
      segunda={<Button onClick={stay}>Seguir aquí</Button>}
    />
  )
}
